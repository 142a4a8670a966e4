/*
 * Compares the SQL that the builder returns with exact strings, so quoting, spacing and clause
 * order are all fixed. Values travel beside the text as arguments, while nulls are written into it
 * as NULL. Input that can't give a usable statement must throw while it is being built.
 */
#include "sdk/core/storage/SqlBuilder.h"

#include <gtest/gtest.h>

namespace sdk
{
namespace
{

TEST(SqlBuilderTest, BuildsStatementsWithPlaceholders)
{
    // SQLite takes OFFSET after a LIMIT, so an offset alone brings LIMIT -1, which means no limit.
    // A quote within a name is doubled, which keeps the whole text one table name.
    const std::pair<SqlStatement, std::string> cases[]{
        {SqlBuilder::Insert("order", {{"a", 1}, {"b", {}}}),
         R"(INSERT INTO "order" (a, b) VALUES (?, NULL))"},
        {SqlBuilder::Insert("t", {{"a b", 1}}, ConflictAlgorithm::Replace),
         R"(INSERT OR REPLACE INTO t ("a b") VALUES (?))"},
        {SqlBuilder::Insert("t", {}, ConflictAlgorithm::None, "a"), "INSERT INTO t (a) VALUES (NULL)"},
        {SqlBuilder::Update("t", {{"a", 1}, {"b", {}}}, "c = ?", {2}),
         "UPDATE t SET a = ?, b = NULL WHERE c = ?"},
        {SqlBuilder::Delete(R"(t"; DROP TABLE x; --)"), R"(DELETE FROM "t""; DROP TABLE x; --")"},
        {SqlBuilder::Query("t", {.Where = "id = ?", .WhereArguments = {1}, .Limit = 10, .Distinct = true}),
         "SELECT DISTINCT * FROM t WHERE id = ? LIMIT 10"},
        {SqlBuilder::Query("t", {.Offset = 5}), "SELECT * FROM t LIMIT -1 OFFSET 5"},
        {SqlBuilder::Query("t", {.Columns = {"count(*)", "group"}, .GroupBy = "a", .Having = "a > 1"}),
         R"(SELECT count(*), "group" FROM t GROUP BY a HAVING a > 1)"}};
    for (const auto& [statement, sql] : cases)
        EXPECT_EQ(statement.Sql, sql);
    // Placeholders are filled by position: 1 for a, then 2 for the WHERE clause. The null for b
    // takes no place.
    EXPECT_EQ(cases[3].first.Arguments, (KivoList{1, 2}));
}

TEST(SqlBuilderTest, InvalidArgumentsThrow)
{
    EXPECT_THROW(SqlBuilder::Insert("t", {}), std::invalid_argument);
    EXPECT_THROW(SqlBuilder::Update("t", {}), std::invalid_argument);
    EXPECT_THROW(SqlBuilder::Query("t", {.Having = "a > 1"}), std::invalid_argument);
    EXPECT_THROW(SqlBuilder::Insert("t", {{"a", KivoList{1}}}), std::invalid_argument);
}

} // namespace
} // namespace sdk
