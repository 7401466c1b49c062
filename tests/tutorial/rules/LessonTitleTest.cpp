#include "tutorial/rules/LessonTitle.h"

TEST(LessonTitleTest, BreaksLongTitlesBetweenWords) {
    const std::pair<const char*, const char*> cases[]{
        {"The first punch!", "The first punch!"},
        {"How the belts shine next day", "How the belts\nshine next\nday"},
        {"Fallrückzieherkunde", "Fallrückzieherkunde"},
        {"Küsse für Große", "Küsse für Große"},
    };
    for (const auto& [title, lines] : cases) EXPECT_EQ(BreakLessonTitle(title), lines);
}
