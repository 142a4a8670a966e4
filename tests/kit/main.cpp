#include <gtest/gtest.h>

// Prints the failures of a test once more at its end, as its log may have thousands of lines after them.
class FailureSummary : public testing::EmptyTestEventListener
{
    void OnTestEnd(const testing::TestInfo& test) override
    {
        const testing::TestResult& result = *test.result();
        for (int i = 0; i < result.total_part_count(); ++i)
            if (const testing::TestPartResult& part = result.GetTestPartResult(i); part.failed())
                std::cout << part << std::flush;
    }
};

int main(int count, char** arguments)
{
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new FailureSummary);
    return RUN_ALL_TESTS();
}
