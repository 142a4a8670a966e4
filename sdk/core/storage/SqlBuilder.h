#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk
{

struct SqlStatement
{
    std::string Sql;
    KivoList Arguments = {}; // for each "?" placeholder; values are never written into Sql
};

enum class ConflictAlgorithm { None, Rollback, Abort, Fail, Ignore, Replace };

// Builds SQL statements with bound arguments. Names are quoted if needed; columns of a query may also be
// expressions. Invalid arguments throw std::invalid_argument.
namespace SqlBuilder
{

struct Selection
{
    std::vector<std::string> Columns = {}; // empty: all
    std::string Where = {};
    KivoList WhereArguments = {};
    std::string GroupBy = {}, Having = {}, OrderBy = {};
    std::optional<int> Limit = {}, Offset = {};
    bool Distinct = false;
};

// If `values` is empty, inserts a row with NULL in `nullColumn`.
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
