#pragma once

#include "support/OnlineTest.h"
#include "support/TextTables.h"

/// An online test that goes the player's own road: through the scenes of the start-up, with the content that the server
/// hands out. The front end and the battle are empty scenes, in which the test shows what it likes. The player has said
/// before that he is old enough.
class LaunchTest : public OnlineTest {
protected:
    LaunchTest();

    /// Only requests the first scene.
    static void Launch();
    /// Runs until the start-up is over, and leads a new player from his first battle on to the front end.
    static void AwaitArrival();
    /// Throws unless the front end stands within ten seconds, with nothing over it.
    static void AwaitFrontEnd();
    /// Runs until the new session has begun.
    static void Reload();

private:
    TextTables emptiedAtTheEnd;
    TemporaryFolder scenes;
    Hold scenesRoot;
};
