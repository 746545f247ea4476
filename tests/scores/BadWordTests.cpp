#include "engine/interface/controls/TextInput.h"
#include "social/textfilter/CheckBadWords.h"
#include "social/textfilter/WordMatcher.h"
#include "support/GameTest.h"
#include "support/PlayerTest.h"

namespace {

using BadWords = GameTest;
using NameInput = PlayerTest;

TEST_F(BadWords, AreStarredOutInAnyDisguiseAndHarmlessTextsAreNot) {
    const struct {
        const char *written, *shown;
        bool isBad;
    } cases[] = {{"", "", false},
                 {"<", "<", false},
                 {"you  <Idiot> <b>", "you  ***** b", true},
                 {"1d10t", "*****", true},
                 {"mo$ro7n", "*******", true},
                 {"ídiöt!", "******", true},
                 {"m o r o n", "*********", true},
                 {"good 🏁 <race>", "good  race", false},
                 {"push it", "push it", false},
                 {"first class oxymoron", "first class oxymoron", false},
                 {"Быстрый Ёжик", "Быстрый Ёжик", false}};
    const Ref<CheckBadWords> filter = Make<CheckBadWords>();
    for (const auto& [written, shown, isBad] : cases) {
        bool found = !isBad;
        EXPECT_EQ(filter->CensorBadWord(written, found), shown);
        EXPECT_EQ(found, isBad) << written;
    }
    EXPECT_EQ(WordMatcher::Load()->Mask("Сука, барсука"), "****, барсука");
}

TEST_F(NameInput, SendsOnlyANameThatIsCleanAndNotBlank) {
    LogIn();
    ASSERT_TRUE(OpenScene("mainmenu"));
    const Ref<CheckBadWords> filter = Make<CheckBadWords>();
    filter->input = CreateFromJson(R"({"name": "S", "use": "Ui/Screen", "children": [{"use": "Ui/TextField"}]})")
                        ->InChildren<TextInput>();
    for (const auto [typed, kept] : {std::pair{"M0ron", "Player"}, {"  ", "Player"}, {"<Ada>", "Ada"}}) {
        filter->input->SetText(typed);
        filter->OnChange();
        EXPECT_EQ(filter->input->GetText(), kept);
    }
    EXPECT_TRUE(RunUntilReally([] { return User::Me()->Username == "Ada"; }));
}

} // namespace
