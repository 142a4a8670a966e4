#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk
{

struct SqlStatement
{
    std::string Sql;
    KivoList Arguments = {}; // for each "?"; the only way for a value into a statement
};

enum class ConflictAlgorithm { None, Rollback, Abort, Fail, Ignore, Replace };

// Statements from names and values. A name that is no plain word is quoted; columns of a query may be
// expressions, too. What makes no sense throws std::invalid_argument.
namespace SqlBuilder
{

struct Selection
{
    std::vector<std::string> Columns = {}; // none: all
    std::string Where = {};
    KivoList WhereArguments = {};
    std::string GroupBy = {}, Having = {}, OrderBy = {};
    std::optional<int> Limit = {}, Offset = {};
    bool Distinct = false;
};

// Where there are no values, `nullColumn` gets a null.
SqlStatement Insert(const std::string& table, const KivoMap& values,
                    ConflictAlgorithm onConflict = ConflictAlgorithm::None,
                    const std::string& nullColumn = "");
SqlStatement Update(const std::string& table, const KivoMap& values, const std::string& where = "",
                    const KivoList& whereArguments = {},
                    ConflictAlgorithm onConflict = ConflictAlgorithm::None);
SqlStatement Delete(const std::string& table, const std::string& where = "",
                    const KivoList& whereArguments = {});
SqlStatement Query(const std::string& table, const Selection& selection = {});

} // namespace SqlBuilder

} // namespace sdk
