#pragma once

#include <memory>

#include "battle/fight/scene/acts/ActingBody.h"

class FigureAsset;

/// The keys of one body in a running act, fitted to his build, his side and the place of his partner.
class ActPart {
public:
    /// All places are in the units of the acts.
    struct Setting {
        std::shared_ptr<FigureAsset> asset;
        /// How he is when the act begins.
        Posture start;
        Vec3 mark{0};
        Vec3 middle{0};
        bool facesRight = true;
        bool partnerFacesRight = false;
        /// 0 for an act that does not loop.
        float loopLength = 0;
    };
    /// The keys on both sides of a moment, and the share of the way between them.
    struct Span {
        const ActKey& from;
        const ActKey& to;
        const Posture& fromPosture;
        const Posture& toPosture;
        /// Of the time, and eased.
        float progress;
        float share;
    };

    ActPart(std::vector<ActKey> keys, Setting setting);

    /// Works out where each key puts him. Where keys lean on a partner who leans back, it takes several rounds.
    void Lay(const ActPart* partner);
    bool HasLinks() const;
    const std::vector<ActKey>& GetKeys() const { return keys; }
    Span GetSpan(float time) const;

    /// His body by itself.
    ActingBody MakeBody(float time) const;
    /// Moves it along with a partner who carries it.
    void Ride(float time, ActingBody& body, const ActingBody& partner) const;
    /// Puts its hands and feet where they grip.
    void Grip(float time, ActingBody& body, const ActingBody& partner) const;

    Vec3 cameraPlace{0, 0, 1e4f};

private:
    void Orient(ActKey& key) const;

    Setting setting;
    const ClayModel& model;
    std::vector<ActKey> keys;
    /// One for each key.
    std::vector<Posture> postures;
    /// Stands for the time before the first key: it has neither link nor grips.
    ActKey opening;
};
