/*
 * Runs database requests on SQLite. The handler finds the connection by its id and passes the call
 * to RunMethod or RunBatch, which both execute their SQL through RunStatement. Opening goes
 * through OpenOrShare, which reuses a connection that has its file locked, and Open, which tries
 * several modes in turn. The handler's state has no lock and the connections are opened without
 * SQLite's mutex, so calls must not overlap. SQLite errors become a RemoteCallException that
 * carries the result code, the SQL and its arguments.
 */
#include "phone/SqliteHandler.h"

#include "engine/values/Texts.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/web/Url.h"
#include <fcntl.h>
#include <filesystem>
#include <set>
#include <sqlite3.h>
#include <unistd.h>

namespace phone
{

using namespace sdk;

namespace
{
struct Close
{
    void operator()(sqlite3* db) const { sqlite3_close_v2(db); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Connection = std::unique_ptr<sqlite3, Close>;

struct Databases
{
    // Several ids may share one connection, which closes when the last of them is erased.
    std::map<std::int64_t, std::shared_ptr<sqlite3>> open;
    std::map<std::string, std::weak_ptr<sqlite3>> exclusive; // by path: these files can't be opened again
    // Ids count up from 1 and aren't reused, so an old id can't reach a database opened later.
    std::int64_t lastId = 0;
    std::int64_t lastTransaction = 0;
};
} // namespace

[[noreturn]] static void Fail(int code, const std::string& message, const std::string& sql,
                              const KivoValue& arguments)
{
    throw RemoteCallException({"sqlite_error", message,
                               KivoMap{{"errorResultCode", code},
                                       {"errorMessage", message},
                                       {"errorData", KivoMap{{"sql", sql}, {"arguments", arguments}}}}});
}

// Call it before anything else uses the connection, as the next SQLite call may replace the error
// code and message.
[[noreturn]] static void Fail(sqlite3* db, const std::string& sql, const KivoValue& arguments = {})
{
    Fail(sqlite3_extended_errcode(db), sqlite3_errmsg(db), sql, arguments);
}

// ---------------------------------------------------------------- statements

static void Bind(sqlite3_stmt* statement, int index, const KivoValue& value)
{
    // SQLITE_TRANSIENT makes SQLite copy the data, so the value needn't outlive this call.
    // Whatever is not text, bytes, a double or null is bound as an integer.
    if (const auto* text = value.If<std::string>())
        sqlite3_bind_text64(statement, index, text->data(), text->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    else if (const auto* bytes = value.If<KivoBytes>(); bytes && bytes->empty())
        sqlite3_bind_zeroblob(statement, index, 0); // without data, the next function would bind null
    else if (bytes)
        sqlite3_bind_blob64(statement, index, bytes->data(), bytes->size(), SQLITE_TRANSIENT);
    else if (const auto* real = value.If<double>())
        sqlite3_bind_double(statement, index, *real);
    else if (value.IsNull())
        sqlite3_bind_null(statement, index);
    else
        sqlite3_bind_int64(statement, index, value.ToInt());
}

static KivoValue Column(sqlite3_stmt* row, int column)
{
    switch (sqlite3_column_type(row, column))
    {
    case SQLITE_INTEGER:
        return std::int64_t(sqlite3_column_int64(row, column));
    case SQLITE_FLOAT:
        return sqlite3_column_double(row, column);
    case SQLITE_TEXT: {
        // The text is fetched before its length, since fetching may convert the value and so
        // change the byte count.
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
        const std::string_view all(text, size_t(sqlite3_column_bytes(row, column)));
        // SQLite doesn't check that stored text is valid UTF-8. Invalid text is returned as bytes,
        // so nothing in it is lost.
        if (!engine::IsUtf8(all))
            return KivoBytes(all.begin(), all.end());
        return std::string(all);
    }
    case SQLITE_BLOB: {
        const auto* bytes = static_cast<const std::uint8_t*>(sqlite3_column_blob(row, column));
        return KivoBytes(bytes, bytes + sqlite3_column_bytes(row, column));
    }
    default:
        return {};
    }
}

static KivoMap RunStatement(sqlite3* db, const std::string& sql, const KivoValue& arguments = {})
{
    sqlite3_stmt* prepared = nullptr;
    const char* rest = "";
    if (sqlite3_prepare_v2(db, sql.c_str(), int(sql.size()), &prepared, &rest) != SQLITE_OK)
        Fail(db, sql, arguments);
    const std::unique_ptr<sqlite3_stmt, Close> statement(prepared);
    // Blank SQL prepares to null, and SQLite would silently leave a second statement unexecuted.
    // So "SELECT 1; " passes, but "SELECT 1; SELECT 2" fails.
    if (!prepared || std::string_view(rest).find_first_not_of("; \t\r\n") != std::string_view::npos)
        Fail(SQLITE_MISUSE, "expected exactly one SQL statement", sql, arguments);
    // SQLite treats unbound parameters as NULL, so with two placeholders and one argument the
    // statement would run with a wrong value.
    if (size_t(sqlite3_bind_parameter_count(prepared)) != arguments.Items().size())
        Fail(SQLITE_RANGE, "wrong number of arguments", sql, arguments);
    int index = 0;
    // SQLite numbers parameters from 1, hence the increment before use.
    for (const KivoValue& argument : arguments.Items())
        Bind(prepared, ++index, argument);
    KivoList columns, rows;
    // Read before the first step, so a result without rows still names its columns.
    for (int i = 0; i < sqlite3_column_count(prepared); ++i)
        columns.push_back(sqlite3_column_name(prepared, i));
    int state = SQLITE_DONE;
    while ((state = sqlite3_step(prepared)) == SQLITE_ROW)
    {
        KivoList row;
        for (int i = 0; i < int(columns.size()); ++i)
            row.push_back(Column(prepared, i));
        rows.push_back(std::move(row));
    }
    // The loop also ends on an error, such as a lock that outlasts the timeout; the rows read so
    // far are then discarded.
    if (state != SQLITE_DONE)
        Fail(db, sql, arguments);
    return {{"columns", std::move(columns)}, {"rows", std::move(rows)}};
}

static bool IsInTransaction(sqlite3* db)
{
    // SQLite turns autocommit off at BEGIN and on again at COMMIT or ROLLBACK, including a
    // rollback of its own.
    return !sqlite3_get_autocommit(db);
}

static KivoValue RunMethod(Databases& databases, sqlite3* db, const std::string& method,
                           const KivoValue& arguments)
{
    static const std::set<std::string> known{"execute", "insert", "query", "update"};
    if (!known.contains(method))
        throw RemoteCallException({"not_implemented", "this phone has no sqlite." + method, {}});
    // Noted before the SQL runs, so that a BEGIN can be told from a statement inside a running
    // transaction.
    const bool wasInTransaction = IsInTransaction(db);
    KivoMap result = RunStatement(db, arguments["sql"].ToText(), arguments["arguments"]);
    if (method == "query")
        return result;
    // An INSERT OR IGNORE that hits a duplicate changes no row, and SQLite would still report the
    // rowid of an earlier insert. If that was 7, the result is 0 here, not 7.
    if (method == "insert")
        return sqlite3_changes(db) ? std::int64_t(sqlite3_last_insert_rowid(db)) : 0;
    if (method == "update")
        return sqlite3_changes(db);
    if (!wasInTransaction && IsInTransaction(db))
        return KivoMap{{"transactionId", ++databases.lastTransaction}};
    return {};
}

// If a batch fails, rolls back the transaction that it began; otherwise later statements would join it.
static KivoValue RunBatch(Databases& databases, sqlite3* db, const KivoValue& arguments)
{
    const bool wasInTransaction = IsInTransaction(db);
    KivoList results;
    for (const KivoValue& operation : arguments["operations"].Items())
        try
        {
            results.push_back(RunMethod(databases, db, operation["method"].ToText(), operation));
        }
        catch (const RemoteCallException& error)
        {
            if (!arguments["continueOnError"].ToBool())
            {
                // A transaction that was open before the batch is left to the caller. If SQLite
                // has already rolled back, there is nothing to undo, and another ROLLBACK would
                // itself fail and hide the first error.
                if (!wasInTransaction && IsInTransaction(db))
                    RunStatement(db, "ROLLBACK");
                throw;
            }
            // The error takes the place of the result, so results stay in step with operations: if
            // the second of three fails, entry 1 holds its error.
            results.push_back(KivoMap{{"error", error.Error.Message}});
        }
    return arguments["noResult"].ToBool() ? KivoValue() : KivoValue(results);
}

// ---------------------------------------------------------------- databases

static Connection Connect(const std::string& path, int flags)
{
    constexpr int BusyTimeout = 300; // ms to wait while another connection holds a lock
    sqlite3* handle = nullptr;
    const int state = sqlite3_open_v2(path.c_str(), &handle, flags | SQLITE_OPEN_NOMUTEX, nullptr);
    // SQLite usually returns a handle even if opening failed. It holds the error message and must
    // be closed, so it gets its owner before the check.
    Connection db(handle);
    if (state != SQLITE_OK)
        Fail(handle, "open " + path);
    sqlite3_extended_result_codes(handle, true);
    sqlite3_busy_timeout(handle, BusyTimeout);
    return db;
}

static Connection OpenWritable(const std::string& path, const char* lockingMode)
{
    namespace fs = std::filesystem;
    if (path != ":memory:") // the database holds tokens: only its owner may read it
    {
        // Permissions are set only on a folder created here; an existing one keeps its own.
        if (fs::create_directories(fs::path(path).parent_path()))
            fs::permissions(fs::path(path).parent_path(), fs::perms::owner_all);
        // Creates the file ahead of SQLite, whose default mode would let others read it. SQLite
        // gives its log files the same permissions as the database. A failure is passed over here,
        // since Connect then reports it.
        if (const int file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600); file >= 0)
            ::close(file);
    }
    Connection db = Connect(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    // Must precede the switch to WAL: only if the exclusive mode is set before the log is first
    // accessed does SQLite do without a shared-memory file.
    RunStatement(db.get(), std::string("PRAGMA locking_mode = ") + lockingMode);
    RunStatement(db.get(), "PRAGMA journal_mode = WAL");
    // Syncs the log at each commit, so that a committed transaction survives a power loss.
    RunStatement(db.get(), "PRAGMA synchronous = FULL");
    return db;
}

static Connection OpenReadOnly(const std::string& path, const char* parameters)
{
    // In a URI, a "?" or "#" within the path would end it, so the path is escaped before the
    // parameters are added.
    Connection db = Connect("file:" + Url::Escape(path) + parameters, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI);
    // Opening alone doesn't read the file yet. This query does, so a disk error shows up while
    // Open can still try the next mode.
    RunStatement(db.get(), "PRAGMA schema_version");
    return db;
}

// The ways to open a database, in the order in which Open tries them. Each works in some cases in which the
// one before it fails with a disk error.
static constexpr Connection (*OpenModes[])(const std::string& path) = {
    [](const std::string& path) { return OpenWritable(path, "NORMAL"); },
    // Needs no space on the disk, as it keeps the index of the write-ahead log in memory.
    [](const std::string& path) { return OpenWritable(path, "EXCLUSIVE"); },
    [](const std::string& path) { return OpenReadOnly(path, ""); },
    // Needs no write permission for the folder, but doesn't read the write-ahead log.
    [](const std::string& path) { return OpenReadOnly(path, "?immutable=1"); }};
// Index of the first OpenReadOnly entry in OpenModes; keep it in step when entries are added or
// moved.
constexpr size_t FirstReadOnlyMode = 2;

static bool IsDiskError(const RemoteCallException& error)
{
    // An extended code holds its primary code in the low byte: SQLITE_IOERR_READ is 266, and 266 &
    // 0xFF is 10, SQLITE_IOERR.
    const int code = int((*error.Error.Data)["errorResultCode"].ToInt()) & 0xFF;
    return code == SQLITE_CANTOPEN || code == SQLITE_READONLY || code == SQLITE_IOERR || code == SQLITE_FULL;
}

static Connection Open(const std::string& path, size_t mode)
{
    try
    {
        return OpenModes[mode](path);
    }
    catch (const RemoteCallException& error)
    {
        // Other errors, such as a locked database or a file that isn't one, are thrown at once, as
        // another mode wouldn't help. After the last mode, its own error reaches the caller.
        if (!IsDiskError(error) || mode + 1 == std::size(OpenModes))
            throw;
    }
    return Open(path, mode + 1);
}

static std::shared_ptr<sqlite3> OpenOrShare(Databases& databases, const std::string& path, size_t mode)
{
    // For a path that is new here, this adds an empty entry, whose lock() gives null.
    std::weak_ptr<sqlite3>& exclusive = databases.exclusive[path];
    std::shared_ptr<sqlite3> db = exclusive.lock();
    int isOtherFile = 0; // the file was deleted or moved since
    if (db)
        sqlite3_file_control(db.get(), nullptr, SQLITE_FCNTL_HAS_MOVED, &isOtherFile);
    // A second connection would be locked out by the first, so they share. If the file was
    // replaced, the old connection still points to the former one, and a new one is opened.
    if (db && !isOtherFile)
        return db;
    db = Open(path, mode);
    // The mode is asked of the connection, as Open may have moved on from the one it was given.
    const KivoMap lock = RunStatement(db.get(), "PRAGMA locking_mode");
    // In-memory databases use exclusive locking too, but each open must yield a separate one.
    if (path != ":memory:" && lock["rows"].Items()[0].Items()[0].ToText() == "exclusive")
        exclusive = db;
    return db;
}

NativeHost::Handler MakeSqliteHandler()
{
    return [databases = std::make_shared<Databases>()](const KivoValue& payload) -> KivoValue {
        const std::string method = payload["method"].ToText();
        const KivoValue& arguments = payload["arguments"];
        if (method == "openDatabase")
        {
            // The right side is evaluated first, so if opening throws, no id is used up and no
            // empty entry is left in the map.
            databases->open[++databases->lastId] =
                OpenOrShare(*databases, arguments["path"].ToText(),
                            arguments["readOnly"].ToBool() ? FirstReadOnlyMode : 0);
            return KivoMap{{"id", databases->lastId}};
        }
        // The fallback -1 matches no database, as ids start at 1.
        auto found = databases->open.find(arguments["id"].ToInt(-1));
        if (found == databases->open.end())
            throw RemoteCallException({"sqlite_error", "database_closed", {}});
        if (method == "closeDatabase")
            return databases->open.erase(found), KivoValue();
        // SQLite rolls back by itself on some errors, such as a full disk. Later calls would be stored alone.
        if (!arguments["transactionId"].IsNull() && !IsInTransaction(found->second.get()))
            Fail(SQLITE_ABORT, "the transaction has already ended", arguments["sql"].ToText(),
                 arguments["arguments"]);
        return method == "batch" ? RunBatch(*databases, found->second.get(), arguments)
                                 : RunMethod(*databases, found->second.get(), method, arguments);
    };
}

} // namespace phone
