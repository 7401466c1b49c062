#pragma once

#include "battle/board/rules/flow/PZGame.h"

class ContentArchives;

/// The demo boards in the order of their file names, and the most stars that the player has won on each. They come
/// from the session's levels archive, or without a session from content/levels/. It is a world service, so that its
/// templates outlive every game.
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
    /// This looks at content/levels/, and so works before the game has started.
    static std::string FindName(std::string_view wanted);
    /// The same among the boards that were read. In place of one that is unreadable comes the next.
    size_t FindIndex(std::string_view wanted) const;

    /// Needs the tables. A file that is no level is logged and left out.
    DemoBoards() { Read(); }
    /// Reads the boards again if the app has reloaded since. No game of theirs may be left then.
    void Refresh();

    const std::vector<Board>& GetAll() const { return boards; }
    const std::vector<std::string>& GetUnreadableNames() const { return unreadableNames; }

private:
    void Read();

    std::shared_ptr<const ContentArchives> archives;
    std::optional<BoardContent> content;
    std::vector<std::string> names;
    std::vector<Board> boards;
    std::vector<std::string> unreadableNames;
};
