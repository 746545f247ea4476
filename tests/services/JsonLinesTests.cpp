#include "services/platform/JsonLines.h"

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "support/EngineTest.h"

namespace {

class NotesInFiles : public EngineTest {
protected:
    std::vector<int> NumbersIn(const std::string& file) const {
        std::vector<int> numbers;
        const std::string text = Files::ReadText(ScratchFolder() + "/" + file).value_or("");
        for (const std::string_view line : Split(text, '\n'))
            if (!line.empty())
                numbers.push_back(Json::ParseOrThrow(line)["n"].As<int>());
        return numbers;
    }
};

TEST_F(NotesInFiles, KeepTheLatestLinesInOrderWithinTheirSize) {
    constexpr int count = 500;
    constexpr std::size_t mostBytes = 8000;
    {
        JsonLines lines(ScratchFolder(), mostBytes);
        for (int i = 0; i < count; ++i) {
            lines.Add("notes", Json::Object({{"n", i}}));
            if (i % 50 == 0)
                lines.Flush();
        }
    }
    std::vector<int> numbers = NumbersIn("notes.old.jsonl");
    std::ranges::copy(NumbersIn("notes.jsonl"), std::back_inserter(numbers));
    std::vector<int> latest(numbers.size());
    std::iota(latest.begin(), latest.end(), count - int(numbers.size()));
    EXPECT_EQ(numbers, latest);
    EXPECT_GT(numbers.size(), 100);
    for (const char* file : {"notes.jsonl", "notes.old.jsonl"})
        EXPECT_LE(std::filesystem::file_size(ScratchFolder() + "/" + file), mostBytes);
}

TEST_F(NotesInFiles, AreNeitherMadeWithoutAFolderNorStoppedByOneThatCantBeWritten) {
    JsonLines({}).Add("notes", Json::Object({{"n", 1}}));
    EXPECT_FALSE(Files::Exists("notes.jsonl"));
    JsonLines lines("/proc/none");
    lines.Add("notes", Json::Object({{"n", 1}}));
    lines.Flush();
}

} // namespace
