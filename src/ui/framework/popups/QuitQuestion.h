#pragma once

/// Asks whether to quit the game. The golden plate stays, and so does the back key.
void AskToQuit();
