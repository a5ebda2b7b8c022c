using KX.Core;
using KX.Utility;
using Microsoft.Data.Sqlite;
using SQLitePCL;
using SQliteUtils;

namespace KX.Manager;

/// <summary>
/// A database in which scripts store objects, above all the chat history. Each object is a row in the table of its type. Tables other than that
/// of <see cref="ChatRecord"/> have to be created first.
/// </summary>
[Exposed]
public sealed class SQliteManager
{
    private const string FileName = "sorvathdata.db";

    /// <summary>The SQL condition for the messages in a player's history (?1) between two participants (?2 and ?3), in either direction.</summary>
    private const string IsConversation = "mygbId = ?1 AND ((gbId = ?2 AND channelID = ?3) OR (gbId = ?3 AND channelID = ?2))";

    /// <summary>
    /// The maximum number of cached statements. Scripts may write values into their statements, so the number of different ones is
    /// unlimited.
    /// </summary>
    private const int MaxPrepared = 64;

    /// <summary>A cache of prepared statements, by their SQL text.</summary>
    private readonly Dictionary<string, SqliteCommand> prepared = [];

    private SqliteConnection? connection;

    /// <summary>
    /// Opens the database. A new one is a copy of the packaged database, if there is any. A damaged one is renamed and replaced by an empty one.
    /// If that fails, as on a full disk, the database is only in memory.
    /// </summary>
    [Exposed]
    public SQliteManager()
    {
        string file = Path.Combine(Folders.Lasting, "sqlite", FileName);
        try
        {
            OpenOrRepair(file);
            GameLog.Log($"Sqlite Final PATH {file}");
        }
        catch (Exception exception) when (exception is SqliteException or IOException or UnauthorizedAccessException)
        {
            GameLog.LogError($"{file} can't be opened. What is stored is lost when the game ends. {exception.Message}");
            Close();
            Open(":memory:");
        }

        Facade.Over += Close;
    }

    // ---- Any table -------------------------------------------------------------------------------------------

    /// <summary>Runs an SQL statement, with "?1" for the first value. Returns the number of changed rows; 0 after an error, which is logged.</summary>
    [Exposed] public int ExecuteSql(string sql, params object?[] values) => Run(sql, values);

    [Exposed] public int CreateTable(Type type) => Run(RowTable.Of(type).Create);

    [Exposed] public int DropTable(Type type) => Run(RowTable.Of(type).Drop);

    /// <summary>Inserts an object as a new row, also if it was inserted before, and sets its new id. Returns the number of inserted rows.</summary>
    [Exposed]
    public int Insert(object row)
    {
        var table = RowTable.Of(row.GetType());
        table.SetId(row, 0);
        return Write(row, table.Insert);
    }

    [Exposed] public int InsertOrReplace(object row) => Write(row, RowTable.Of(row.GetType()).Replace);

    [Exposed]
    public int InsertAll(List<object> rows)
    {
        int count = InTransaction(rows, Insert);
        if (count > 0) return count;
        // After a rollback, the generated ids may soon belong to other rows.
        foreach (object row in rows) RowTable.Of(row.GetType()).SetId(row, 0);
        return 0;
    }

    [Exposed] public int Delete(object primaryKey, Type type) => Run(RowTable.Of(type).Delete, primaryKey);

    [Exposed] public int DeleteAll(Type type) => Run(RowTable.Of(type).DeleteAll);

    [Exposed] public int Update(object row) => Update(row, row.GetType());

    [Exposed] public int Update(object row, Type type) => Run(RowTable.Of(type).Update, RowTable.Of(type).ValuesOf(row));

    [Exposed] public int UpdateAll(List<object> rows) => InTransaction(rows, Update);

    [Exposed] public object? Find(object primaryKey, Type type) => Read(type, RowTable.Of(type).Find, primaryKey).FirstOrDefault();

    // ---- Chat history ----------------------------------------------------------------------------------------

    [Exposed] public List<ChatRecord> FindAllChatRecord() => ReadChat("SELECT * FROM ChatRecord");

    /// <summary>Returns the oldest messages in a player's history that one sender has sent or one channel has received.</summary>
    /// <param name="mygbId">The player.</param>
    /// <param name="gbid">The sender.</param>
    /// <param name="cnt">The maximum number of messages.</param>
    [Exposed]
    public List<ChatRecord> FindRecordsByGbIdOrChannelID(long mygbId, long gbid, long channelID, int cnt) =>
        // Each half uses an index. A single condition would read the whole table.
        ReadChat("""
            WITH found AS (
              SELECT * FROM (SELECT id FROM ChatRecord WHERE mygbId = ?1 AND gbId = ?2 ORDER BY id LIMIT ?4)
              UNION SELECT * FROM (SELECT id FROM ChatRecord WHERE mygbId = ?1 AND channelID = ?3 ORDER BY id LIMIT ?4)
              ORDER BY id LIMIT ?4
            )
            SELECT ChatRecord.* FROM found CROSS JOIN ChatRecord USING (id) ORDER BY found.id
            """, mygbId, gbid, channelID, cnt);

    /// <summary>Deletes the oldest messages of a conversation until it is within the limit. Returns whether any were deleted.</summary>
    /// <param name="mygbId">The player whose history contains the conversation.</param>
    /// <param name="gbid">One participant; <paramref name="channelID"/> is the other one.</param>
    [Exposed]
    public bool CheckChatRecordLimit(long mygbId, long gbid, long channelID, int limit) => Run($"""
        DELETE FROM ChatRecord WHERE id IN (
          SELECT id FROM ChatRecord WHERE {IsConversation} ORDER BY time, id
          LIMIT max(0, (SELECT count(*) FROM ChatRecord WHERE {IsConversation}) - ?4)
        )
        """, mygbId, gbid, channelID, limit) > 0;

    // ---- The database ----------------------------------------------------------------------------------------

    /// <summary>Copies the packaged database. The file gets its name at the end, so that an interrupted copy is not taken for a database.</summary>
    private static void CopyPackaged(string packaged, string file)
    {
        File.Copy(packaged, $"{file}.new", overwrite: true);
        File.Move($"{file}.new", file);
        GameLog.Log("Sqlite copy from StreamingAssets");
    }

    private void OpenOrRepair(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (!File.Exists(file) && PackagedFiles.TryFind(FileName, out string? packaged)) CopyPackaged(packaged, file);
        try
        {
            Open(file);
        }
        catch (SqliteException exception) when (exception.SqliteErrorCode is raw.SQLITE_NOTADB or raw.SQLITE_CORRUPT)
        {
            GameLog.LogError($"{file} is damaged. It was renamed and replaced by an empty database.");
            Close();
            File.Move(file, $"{file}.damaged", overwrite: true);
            Open(file);
        }
    }

    private void Open(string file)
    {
        connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        connection.Open();
        // Otherwise scripts could attach a second database, and so write any file.
        _ = raw.sqlite3_limit(connection.Handle, raw.SQLITE_LIMIT_ATTACHED, 0);
        // Each message is committed at once, but without waiting for the disk: only a power cut could lose the last ones.
        foreach (string statement in (ReadOnlySpan<string>)[
            "PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL", RowTable.Of(typeof(ChatRecord)).Create,
            "CREATE INDEX IF NOT EXISTS ChatByPeer ON ChatRecord (mygbId, gbId)", "CREATE INDEX IF NOT EXISTS ChatByChannel ON ChatRecord (mygbId, channelID)"])
            Prepare(statement).ExecuteNonQuery();
    }

    private void Close()
    {
        Facade.Over -= Close;
        ClearPrepared();
        connection?.Dispose();
        connection = null;
    }

    private void ClearPrepared()
    {
        foreach (var command in prepared.Values) command.Dispose();
        prepared.Clear();
    }

    private SqliteCommand Prepare(string sql, params ReadOnlySpan<object?> values)
    {
        if (!prepared.TryGetValue(sql, out var command))
        {
            if (prepared.Count == MaxPrepared) ClearPrepared();
            prepared[sql] = command = new SqliteCommand(sql, connection);
        }

        // A parameter that is left out must not keep the value from the last use.
        while (command.Parameters.Count > values.Length) command.Parameters.RemoveAt(values.Length);
        while (command.Parameters.Count < values.Length) command.Parameters.Add(new SqliteParameter { ParameterName = $"?{command.Parameters.Count + 1}" });
        for (int i = 0; i < values.Length; i++) command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }

    private int Write(object row, string sql)
    {
        var table = RowTable.Of(row.GetType());
        bool isNew = table.IsNew(row);
        int count = Run(sql, table.ValuesOf(row));
        if (isNew && count > 0) table.SetId(row, raw.sqlite3_last_insert_rowid(connection!.Handle));
        return count;
    }

    private int Run(string sql, params ReadOnlySpan<object?> values) => TryRun(sql, values) ?? 0;

    /// <summary>Runs a statement and returns the number of changed rows; null after an error, which is logged, or without a database.</summary>
    private int? TryRun(string sql, params ReadOnlySpan<object?> values)
    {
        if (connection is null) return null;
        try
        {
            return Math.Max(0, Prepare(sql, values).ExecuteNonQuery());
        }
        catch (SqliteException exception)
        {
            GameLog.LogError($"{exception.Message} {sql}");
            return null;
        }
    }

    /// <summary>
    /// Writes rows in one transaction, and returns how many were written. Skips rows with an SQL error. After an error that ends the transaction,
    /// such as a full disk, none are written.
    /// </summary>
    private int InTransaction(List<object> rows, Func<object, int> write)
    {
        Run("BEGIN");
        try
        {
            int count = 0;
            for (int i = 0; i < rows.Count && IsInTransaction; i++) count += write(rows[i]);
            return IsInTransaction && TryRun("COMMIT") is not null ? count : 0;
        }
        finally
        {
            if (IsInTransaction) Run("ROLLBACK");
        }
    }

    private bool IsInTransaction => connection is not null && raw.sqlite3_get_autocommit(connection.Handle) == 0;

    private List<ChatRecord> ReadChat(string sql, params ReadOnlySpan<object?> values) => Read(typeof(ChatRecord), sql, values).ConvertAll(static row => (ChatRecord)row);

    private List<object> Read(Type type, string sql, params ReadOnlySpan<object?> values)
    {
        var rows = new List<object>();
        if (connection is null) return rows;
        try
        {
            using var reader = Prepare(sql, values).ExecuteReader();
            RowTable.Of(type).Read(reader, rows);
        }
        catch (SqliteException exception)
        {
            GameLog.LogError($"{exception.Message} {sql}");
        }

        return rows;
    }
}
