#include "engine/base/Descriptor.h"
#include "engine/base/Files.h"
#include "engine/documents/Settings.h"
#include "support/EngineTest.h"

#include <csignal>
#include <sys/wait.h>

namespace {

using namespace testing;

class StoredSettings : public EngineTest {
protected:
    StoredSettings() { Settings::Open(folder); }

    const std::filesystem::path folder = ScratchFolder() + "/data";
    const std::filesystem::path file = folder / "settings.json";
};

std::string BallastOf(int round) {
    return std::string(200'000, char('a' + round % 26));
}

/// Saves ever newer values, and tells through the pipe when the first ones are on the disk.
[[noreturn]] void SaveForEver(int firstRound, const Descriptor& pipe) {
    for (int round = firstRound;; ++round) {
        Settings::Set("round", round);
        Settings::Set("ballast", BallastOf(round));
        if (!Settings::Save() || (round == firstRound && write(pipe.Number(), "!", 1) != 1))
            _exit(1);
    }
}

} // namespace

TEST_F(StoredSettings, KeepTheirKindAndAreTheOwnersAlone) {
    Settings::Set("laps", -3);
    Settings::Set("name", "Зоя \"3\"");
    Settings::Set("gone", 1);
    Settings::Remove("gone");
    ASSERT_TRUE(Settings::Save());
    Settings::Set("unsaved", 1);

    Settings::Open(folder);
    EXPECT_EQ(Settings::Int("laps"), -3);
    EXPECT_EQ(Settings::Text("name"), "Зоя \"3\"");
    EXPECT_EQ(Settings::Text("laps", "otherwise"), "otherwise");
    EXPECT_EQ(Settings::Int("name", 7), 7);
    EXPECT_FALSE(Settings::Has("gone") || Settings::Has("unsaved"));
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(file).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(StoredSettings, SurviveANormalEndWithoutSave) {
    Settings::Set("laps", 3);
    ProgramOptions options = Program::Options();
    options.dataFolder = folder;
    Program::End();
    ASSERT_TRUE(Program::Begin(options));
    EXPECT_EQ(Settings::Int("laps"), 3);
}

TEST_F(StoredSettings, SurviveAKillInMidWrite) {
    const std::string draft = file.string() + ".new";
    int killsInMidWrite = 0;
    for (int attempt = 1; attempt <= 200 && killsInMidWrite < 10; ++attempt) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const Descriptor reading(ends[0]);
        Descriptor writing(ends[1]);
        const int firstRound = attempt * 100'000;
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0)
            SaveForEver(firstRound, writing);
        writing = {};
        char sign = 0;
        ASSERT_EQ(read(reading.Number(), &sign, 1), 1);
        for (int look = 0; look < 1'000'000 && !Files::Exists(draft); ++look) {
        }
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        killsInMidWrite += Files::Exists(draft);

        Settings::Open(folder);
        ASSERT_GE(Settings::Int("round"), firstRound);
        ASSERT_TRUE(Settings::Text("ballast") == BallastOf(Settings::Int("round")));
    }
    EXPECT_EQ(killsInMidWrite, 10);
}

TEST_F(StoredSettings, SetABrokenFileAsideAndGoOn) {
    std::filesystem::create_directories(folder);
    Files::Write(file, R"({"laps": 3, "na)");
    Settings::Open(folder);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("settings.json")));
    Settings::Set("laps", 4);
    EXPECT_TRUE(Settings::Save());
    EXPECT_EQ(Files::Read(file.string() + ".broken"), ToBytes(R"({"laps": 3, "na)"));

    Files::Write(file, R"({"laps": 3, "odd": [1]})");
    Settings::Open(folder);
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("settings.json"), HasSubstr("odd"))));
    EXPECT_EQ(Settings::Int("laps"), 3);
}

TEST_F(StoredSettings, TellWhenTheyCanNotBeSavedAndTryAgain) {
    Files::Write(folder, "a file in the folder's place");
    Settings::Set("laps", 3);
    EXPECT_FALSE(Settings::Save());
    EXPECT_TRUE(Settings::HasSaveFailed());
    EXPECT_EQ(TakeErrors().size(), 1u);
    std::filesystem::remove(folder);
    EXPECT_TRUE(Settings::Save());
    EXPECT_FALSE(Settings::HasSaveFailed());
    EXPECT_TRUE(Files::Exists(file));
}
