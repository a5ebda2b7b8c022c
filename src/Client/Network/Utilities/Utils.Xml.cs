using System.Xml;
using Scripting;

namespace KX.Utility;

// Reads XML files for scripts.
public static partial class Utils
{
    /// <summary>The maximum length of a document in characters, far above that of any table, to limit the memory that a file can take.</summary>
    private const long MaxXmlLength = 16_000_000;

    /// <summary>The maximum nesting depth of elements, to prevent a stack overflow.</summary>
    private const int MaxXmlDepth = 200;

    /// <summary>
    /// Reads the root element of an XML file into a table. The fields "name" and "attr" hold its name and attributes. The entries from 1 to "count"
    /// are its texts and child elements; an empty element has no "count".
    /// </summary>
    [Exposed]
    public static void ReadXmlFile(string fileName, LuaTable table)
    {
        // No resolver, so that a document can't make the game read other files or addresses.
        var document = new XmlDocument { XmlResolver = null };
        // Opened here, since the reader would take the path for an address and decode parts like "%41".
        using var file = File.OpenRead(ScriptPath.ToRead(fileName));
        using var reader = XmlReader.Create(file, new XmlReaderSettings { DtdProcessing = DtdProcessing.Ignore, MaxCharactersInDocument = MaxXmlLength });
        document.Load(reader);
        ReadXmlToTable(document.DocumentElement, table);
    }

    /// <summary>Reads an XML element into a table, in the format of <see cref="ReadXmlFile"/>. Null leaves the table unchanged.</summary>
    /// <exception cref="InvalidDataException">The element is nested too deeply.</exception>
    public static void ReadXmlToTable(XmlNode? node, LuaTable table) => ReadXmlToTable(node, table, 0);

    private static void ReadXmlToTable(XmlNode? node, LuaTable table, int level)
    {
        if (node is null) return;
        if (level > MaxXmlDepth) throw new InvalidDataException($"The document is nested more than {MaxXmlDepth} levels deep.");
        table.Set("name", node.Name);
        using (var attributes = table.AddTable("attr"))
            foreach (XmlAttribute attribute in node.Attributes!) attributes.Set(attribute.Name, attribute.Value);

        int count = 0;
        foreach (XmlNode child in node.ChildNodes)
        {
            if (child is XmlText or XmlCDataSection) table.Set(++count, child.Value);
            if (child is not XmlElement) continue;
            using var inner = table.AddTable(++count);
            ReadXmlToTable(child, inner, level + 1);
        }

        if (node.HasChildNodes) table.Set("count", count);
    }
}
