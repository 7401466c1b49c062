#pragma once

/// How triangles meet what is already drawn. Whoever draws applies a whole state first and restores nothing.
/// The defaults suit flat pictures.
struct DrawState {
    enum class Blend { Opaque, Alpha, Additive };
    enum class Cull { None, Back, Front };

    Blend blend = Blend::Alpha;
    Cull cull = Cull::None;
    bool depthTest = false;
    bool depthWrite = false;

    static constexpr DrawState Solid() { return {Blend::Opaque, Cull::Back, true, true}; }
    void Apply() const;
};
