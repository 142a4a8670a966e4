#include "sdk/core/storage/SqlBuilder.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include <algorithm>
#include <iterator>
#include <set>
#include <sstream>
#include <stdexcept>

namespace sdk
{

// ---------------------------------------------------------------- names

static bool IsKeyword(const std::string& name)
{
    static const std::set<std::string> keywords = [] {
        std::istringstream words(
            "ABORT ACTION ADD AFTER ALL ALTER ALWAYS ANALYZE AND AS ASC ATTACH AUTOINCREMENT BEFORE BEGIN "
            "BETWEEN BY CASCADE CASE CAST CHECK COLLATE COLUMN COMMIT CONFLICT CONSTRAINT CREATE CROSS "
            "CURRENT CURRENT_DATE CURRENT_TIME CURRENT_TIMESTAMP DATABASE DEFAULT DEFERRABLE DEFERRED "
            "DELETE DESC DETACH DISTINCT DO DROP EACH ELSE END ESCAPE EXCEPT EXCLUDE EXCLUSIVE EXISTS "
            "EXPLAIN FAIL FILTER FIRST FOLLOWING FOR FOREIGN FROM FULL GENERATED GLOB GROUP GROUPS HAVING "
            "IF IGNORE IMMEDIATE IN INDEX INDEXED INITIALLY INNER INSERT INSTEAD INTERSECT INTO IS ISNULL "
            "JOIN KEY LAST LEFT LIKE LIMIT MATCH MATERIALIZED NATURAL NO NOT NOTHING NOTNULL NULL NULLS OF "
            "OFFSET ON OR ORDER OTHERS OUTER OVER PARTITION PLAN PRAGMA PRECEDING PRIMARY QUERY RAISE "
            "RANGE RECURSIVE REFERENCES REGEXP REINDEX RELEASE RENAME REPLACE RESTRICT RETURNING RIGHT "
            "ROLLBACK ROW ROWS SAVEPOINT SELECT SET TABLE TEMP TEMPORARY THEN TIES TO TRANSACTION TRIGGER "
            "UNBOUNDED UNION UNIQUE UPDATE USING VACUUM VALUES VIEW VIRTUAL WHEN WHERE WINDOW WITH WITHOUT");
        return std::set(std::istream_iterator<std::string>(words), {});
    }();
    return keywords.contains(engine::ToUpperAscii(name));
}

static std::string Quoted(const std::string& name)
{
    std::string quoted = "\"";
    for (char letter : name)
        quoted += letter == '"' ? "\"\"" : std::string(1, letter);
    return quoted + "\"";
}

static std::string QuotedIfNeeded(const std::string& name)
{
    const bool isWord = !name.empty() && !std::isdigit((unsigned char)name[0]) &&
                        std::ranges::all_of(name, [](unsigned char letter) {
                            return letter < 0x80 && (std::isalnum(letter) || letter == '_');
                        });
    return isWord && !IsKeyword(name) ? name : Quoted(name);
}

// ---------------------------------------------------------------- statements

static std::string Joined(const std::vector<std::string>& parts)
{
    std::string text;
    for (const std::string& part : parts)
        text += (text.empty() ? "" : ", ") + part;
    return text;
}

static std::string OnConflict(ConflictAlgorithm algorithm)
{
    static constexpr const char* Clauses[]{"",         " OR ROLLBACK", " OR ABORT",
                                           " OR FAIL", " OR IGNORE",   " OR REPLACE"};
    return Clauses[int(algorithm)];
}

static std::string Clause(const std::string& word, const std::string& condition)
{
    return condition.empty() ? "" : " " + word + " " + condition;
}

static void Add(KivoList& arguments, const KivoList& more)
{
    for (const KivoValue& value : more)
        if (value.If<KivoList>() || value.If<KivoMap>())
            throw std::invalid_argument("Unsupported value type: " + value.ToText());
        else
            arguments.push_back(value);
}

SqlStatement SqlBuilder::Insert(const std::string& table, const KivoMap& values, ConflictAlgorithm onConflict,
                                const std::string& nullColumn)
{
    if (values.Count() == 0 && nullColumn.empty())
        throw std::invalid_argument("nullColumnHack required when inserting no data");
    if (values.Count() == 0)
        return Insert(table, {{nullColumn, {}}}, onConflict);
    SqlStatement statement;
    std::vector<std::string> names, placeholders;
    for (const auto& [name, value] : values)
    {
        names.push_back(QuotedIfNeeded(name));
        placeholders.push_back(value.IsNull() ? "NULL" : "?");
        if (!value.IsNull())
            Add(statement.Arguments, {value});
    }
    statement.Sql = "INSERT" + OnConflict(onConflict) + " INTO " + QuotedIfNeeded(table) + " (" +
                    Joined(names) + ") VALUES (" + Joined(placeholders) + ")";
    return statement;
}

SqlStatement SqlBuilder::Update(const std::string& table, const KivoMap& values, const std::string& where,
                                const KivoList& whereArguments, ConflictAlgorithm onConflict)
{
    if (values.Count() == 0)
        throw std::invalid_argument("Empty values");
    SqlStatement statement;
    std::vector<std::string> changes;
    for (const auto& [name, value] : values)
    {
        changes.push_back(QuotedIfNeeded(name) + (value.IsNull() ? " = NULL" : " = ?"));
        if (!value.IsNull())
            Add(statement.Arguments, {value});
    }
    Add(statement.Arguments, whereArguments);
    statement.Sql = "UPDATE" + OnConflict(onConflict) + " " + QuotedIfNeeded(table) + " SET " +
                    Joined(changes) + Clause("WHERE", where);
    return statement;
}

SqlStatement SqlBuilder::Delete(const std::string& table, const std::string& where,
                                const KivoList& whereArguments)
{
    SqlStatement statement{"DELETE FROM " + QuotedIfNeeded(table) + Clause("WHERE", where)};
    Add(statement.Arguments, whereArguments);
    return statement;
}

SqlStatement SqlBuilder::Query(const std::string& table, const Selection& selection)
{
    if (!selection.Having.empty() && selection.GroupBy.empty())
        throw std::invalid_argument("HAVING clauses are only permitted when using a groupBy clause");
    std::vector<std::string> columns = selection.Columns;
    for (std::string& column : columns)
        if (IsKeyword(column))
            column = Quoted(column);
    auto number = [](std::optional<int> given) { return given ? engine::ToText(*given) : ""; };
    // SQLite allows OFFSET only after LIMIT; -1 is no limit.
    const std::optional<int> limit = selection.Offset ? selection.Limit.value_or(-1) : selection.Limit;
    SqlStatement statement{"SELECT " + std::string(selection.Distinct ? "DISTINCT " : "") +
                           (columns.empty() ? "*" : Joined(columns)) + " FROM " + QuotedIfNeeded(table) +
                           Clause("WHERE", selection.Where) + Clause("GROUP BY", selection.GroupBy) +
                           Clause("HAVING", selection.Having) + Clause("ORDER BY", selection.OrderBy) +
                           Clause("LIMIT", number(limit)) + Clause("OFFSET", number(selection.Offset))};
    Add(statement.Arguments, selection.WhereArguments);
    return statement;
}

} // namespace sdk
