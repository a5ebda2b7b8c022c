using System.ComponentModel.DataAnnotations;
using System.ComponentModel.DataAnnotations.Schema;
using System.Globalization;
using System.Reflection;
using Microsoft.Data.Sqlite;

namespace SQliteUtils;

/// <summary>Maps a type to a database table (ORM), with a column for each property that scripts can set, and provides the SQL statements.</summary>
/// <remarks>The parameters of the statements are numbered: "?1".</remarks>
internal sealed class RowTable
{
    private static readonly Dictionary<Type, RowTable> tables = [];

    private readonly Type type;
    private readonly Dictionary<string, PropertyInfo> columns;
    private readonly PropertyInfo key;
    private readonly bool hasGeneratedKey;

    private RowTable(Type type)
    {
        this.type = type;
        columns = type.GetProperties().Where(static property => property.CanWrite && property.IsDefined(typeof(ExposedAttribute))).ToDictionary(static property => property.Name);
        key = columns.Values.FirstOrDefault(static property => property.IsDefined(typeof(KeyAttribute))) ?? throw new ArgumentException($"{type.Name} has no key property that scripts can set, so it can't be stored in a table.");
        hasGeneratedKey = key.GetCustomAttribute<DatabaseGeneratedAttribute>()?.DatabaseGeneratedOption == DatabaseGeneratedOption.Identity;
        string names = string.Join(", ", columns.Keys), values = string.Join(", ", columns.Keys.Select(static (_, i) => $"?{i + 1}"));
        Create = $"CREATE TABLE IF NOT EXISTS {type.Name} ({string.Join(", ", columns.Values.Select(Describe))})";
        Insert = $"INSERT INTO {type.Name} ({names}) VALUES ({values})";
        Replace = $"INSERT OR REPLACE INTO {type.Name} ({names}) VALUES ({values})";
        Update = $"UPDATE {type.Name} SET {string.Join(", ", columns.Keys.Select(static (name, i) => $"{name} = ?{i + 1}"))} WHERE {key.Name} = ?{columns.Keys.ToList().IndexOf(key.Name) + 1}";
        Find = $"SELECT * FROM {type.Name} WHERE {key.Name} = ?1";
        Delete = $"DELETE FROM {type.Name} WHERE {key.Name} = ?1";
        DeleteAll = $"DELETE FROM {type.Name}";
        Drop = $"DROP TABLE IF EXISTS {type.Name}";
    }

    public string Create { get; }

    public string Insert { get; }

    public string Replace { get; }

    public string Update { get; }

    public string Find { get; }

    public string Delete { get; }

    public string DeleteAll { get; }

    public string Drop { get; }

    /// <summary>Returns the mapping of a type.</summary>
    /// <exception cref="ArgumentException">The type has no key, or a property that can't be stored.</exception>
    public static RowTable Of(Type type) => tables.TryGetValue(type, out var known) ? known : tables[type] = new RowTable(type);

    /// <summary>Returns the parameters for the statements that write a row.</summary>
    public object?[] ValuesOf(object row) => [.. columns.Values.Select(column => column == key && IsNew(row) ? null : column.GetValue(row))];

    /// <summary>Whether the id of a row is still 0, so that the table has to generate one.</summary>
    public bool IsNew(object row) => hasGeneratedKey && key.GetValue(row) is 0 or 0L;

    /// <summary>Sets the id that the table has generated for a row. Does nothing if the ids of this type aren't generated.</summary>
    public void SetId(object row, long id)
    {
        if (hasGeneratedKey) key.SetValue(row, Convert.ChangeType(id, key.PropertyType, CultureInfo.InvariantCulture));
    }

    /// <summary>Creates an object for each row of a result, and adds it to a list. Unknown columns are ignored.</summary>
    public void Read(SqliteDataReader reader, List<object> into)
    {
        var properties = new PropertyInfo?[reader.FieldCount];
        for (int i = 0; i < properties.Length; i++) properties[i] = columns.GetValueOrDefault(reader.GetName(i));
        while (reader.Read())
        {
            object row = Activator.CreateInstance(type)!;
            for (int i = 0; i < properties.Length; i++)
                if (properties[i] is { } column && !reader.IsDBNull(i)) column.SetValue(row, Convert.ChangeType(reader.GetValue(i), column.PropertyType, CultureInfo.InvariantCulture));
            into.Add(row);
        }
    }

    private string Describe(PropertyInfo column)
    {
        string kind = Type.GetTypeCode(column.PropertyType) switch
        {
            TypeCode.Boolean or TypeCode.Int32 or TypeCode.Int64 => "INTEGER",
            TypeCode.Single or TypeCode.Double => "REAL",
            TypeCode.String => "TEXT",
            _ => throw new ArgumentException($"{type.Name}.{column.Name} has a type that can't be stored in a table."),
        };
        return $"{column.Name} {kind}{(column != key ? "" : hasGeneratedKey ? " PRIMARY KEY AUTOINCREMENT" : " PRIMARY KEY")}";
    }
}
