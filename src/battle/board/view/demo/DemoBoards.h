#pragma once

#include "battle/board/rules/flow/PZGame.h"

/// The boards of content/levels/ in the order of their file names, and the most stars that the player has won on
/// each. It is a world service, so that its templates outlive every game.
class DemoBoards {
public:
    static constexpr int mostStars = 3;

    struct Board {
        /// Of its file, without the ending.
        std::string name;
        std::shared_ptr<const LevelBoardDef> level;

        /// Both are text keys.
        std::string GetTitle() const;
        std::string GetHint() const;
        std::shared_ptr<PZGame> MakeGame(uint64_t seed) const;
        /// Turns one move that the winner has left into points. False when there is none.
        bool CashInMove(PZGame& game) const;
        /// 0 until it is won.
        int GetBestStars() const;
        void SaveStars(int stars) const;
    };

    /// "03-tag-teams" answers to that, to "tag-teams" and to "3". Throws, listing all boards, for anything else.
    static std::string FindName(std::string_view wanted);

    /// Needs the tables. A file that is no level is logged and left out.
    DemoBoards();

    const std::vector<Board>& GetAll() const { return boards; }
    const std::vector<std::string>& GetUnreadableNames() const { return unreadableNames; }

private:
    BoardContent content;
    std::vector<Board> boards;
    std::vector<std::string> unreadableNames;
};
