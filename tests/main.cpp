// The game keeps state for as long as its process lives, so every test needs a process of its own. ctest gives it
// one; a test program that is started by hand for several tests starts itself again for each.

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <spawn.h>
#include <sys/wait.h>

namespace {

std::vector<std::string> ChosenTests(const testing::UnitTest& all) {
    std::vector<std::string> names;
    for (int suite = 0; suite < all.total_test_suite_count(); ++suite)
        for (int index = 0; index < all.GetTestSuite(suite)->total_test_count(); ++index)
            if (const testing::TestInfo& test = *all.GetTestSuite(suite)->GetTestInfo(index); test.should_run())
                names.push_back(fmt::format("{}.{}", test.test_suite_name(), test.name()));
    return names;
}

bool PassesAlone(const std::string& test) {
    std::string program = "/proc/self/exe", filter = "--gtest_filter=" + test, brief = "--gtest_brief=1";
    char* arguments[] = {program.data(), filter.data(), brief.data(), nullptr};
    pid_t child = 0;
    int status = -1;
    return posix_spawn(&child, program.c_str(), nullptr, nullptr, arguments, environ) == 0 &&
           waitpid(child, &status, 0) == child && status == 0;
}

class OneProcessEach : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest& all) override {
        std::vector<std::string> tests = ChosenTests(all);
        if (tests.size() < 2)
            return;
        const std::size_t passed = std::erase_if(tests, PassesAlone);
        for (const std::string& test : tests)
            fmt::print("[  FAILED  ] {}\n", test);
        fmt::print("{} passed, {} failed\n", passed, tests.size());
        std::exit(tests.empty() ? EXIT_SUCCESS : EXIT_FAILURE);
    }
};

} // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new OneProcessEach);
    return RUN_ALL_TESTS();
}
