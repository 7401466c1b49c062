// The robot's command `friend ...`. docs/plays.md describes it.

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>

#include "engine/base/Log.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/graphics/GlContext.h"
#include "engine/robot/Pace.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "net/transport/PrivateServer.h"

namespace {

/// Before the other one plays, each game runs on for as long as it takes until a tap has reached the server.
constexpr float secondsToAct = 0.5f;

/// A second game, with a player and a user's folder of its own, on this game's private server. It reads its script line
/// by line from a pipe, and stands still between two lines.
class FriendsGame {
public:
    /// Nobody would hear of a fault that comes after the last line, so it is an error of this game.
    ~FriendsGame() {
        if (processId != 0 && End() != 0) Log::Error("The friend's game has failed");
    }

    /// Returns when the line is through.
    void Play(const std::string& line) {
        if (processId == 0) Start();
        const std::string text = fmt::format("pace {}\n{}\ntell-friend\n", WorldService<Pace>().DrawSeed(), line);
        char answer = 0;
        if (write(commands, text.data(), text.size()) > 0 && read(answers, &answer, 1) == 1) return;
        End();
        Throw("the friend's game has failed");
    }

    /// Ends it as a power cut would.
    void Kill() {
        if (processId == 0) Throw("the friend is not playing");
        kill(processId, SIGKILL);
        End();
    }

private:
    /// A developer's game looks for its server in the home folder, where it finds that of this game.
    void Start() {
        const std::filesystem::path games = home / "slambuckle";
        std::filesystem::create_directories(games);
        std::error_code isThere;
        std::filesystem::create_directory_symlink(PrivateServer::Get().GetFolder(), games / ".developer-server",
                                                  isThere);

        // Without this, a write to a game that has died would end this one. The friend's game inherits it.
        signal(SIGPIPE, SIG_IGN);
        int toFriend[2], fromFriend[2];
        if (pipe2(toFriend, O_CLOEXEC) != 0 || pipe2(fromFriend, O_CLOEXEC) != 0) Throw("There are no pipes left");
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, toFriend[0], STDIN_FILENO);
        posix_spawn_file_actions_adddup2(&files, fromFriend[1], STDOUT_FILENO);
        const std::string setHome = "XDG_DATA_HOME=" + home.GetPath().string();
        const std::string program = std::filesystem::read_symlink("/proc/self/exe");
        const char* quality = GlContext::IsShownBySoftware() ? "--software" : nullptr;
        const char* arguments[] = {"env",        setHome.c_str(), program.c_str(), "--headless", "--developer",
                                   "--profile",  "friend",        "--seed",        "1",          "--script",
                                   "/dev/stdin", quality,         nullptr};
        const int error =
            posix_spawnp(&processId, arguments[0], &files, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&files);
        close(toFriend[0]);
        close(fromFriend[1]);
        commands = toFriend[1];
        answers = fromFriend[0];
        if (error != 0) Throw("The friend's game cannot be started: {}", std::strerror(error));
    }

    /// Lets it come to its end, and gives its exit status.
    int End() {
        close(commands);
        close(answers);
        int status = 0;
        waitpid(std::exchange(processId, 0), &status, 0);
        return status;
    }

    TemporaryFolder home;
    int processId = 0;
    int commands = -1;
    int answers = -1;
};

void LetFriendPlay(Robot& robot, ScriptLine& line) {
    robot.RunSeconds(secondsToAct);
    auto& game = WorldService<FriendsGame>();
    line.TakeIf("kill") ? game.Kill() : game.Play(line.TakeRest());
}
ROBOT_COMMAND("friend", LetFriendPlay);

/// The friend's game says with this that it has played a line.
void TellFriend(Robot& robot, ScriptLine&) {
    robot.RunSeconds(secondsToAct);
    if (write(STDOUT_FILENO, "\n", 1) != 1) Throw("the friend has left");
}
ROBOT_COMMAND("tell-friend", TellFriend);

}  // namespace
