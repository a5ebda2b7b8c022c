using System.Xml;
using Scripting;

namespace KX.Utility;

// XML for scripts.
public static partial class Utils
{
    /// <summary>Reads an XML file into a table: "name", "attr" with the attributes, the children from 1 on, and their "count".</summary>
    [Exposed]
    public static void ReadXmlFile(string fileName, LuaTable table)
    {
        // A document may not make the game read other files or addresses.
        var document = new XmlDocument { XmlResolver = null };
        using var reader = XmlReader.Create(fileName, new XmlReaderSettings { DtdProcessing = DtdProcessing.Ignore });
        document.Load(reader);
        ReadXmlToTable(document.DocumentElement, table);
    }

    public static void ReadXmlToTable(XmlNode? node, LuaTable table)
    {
        if (node is null) return;
        table.Set("name", node.Name);
        using (var attributes = table.AddTable("attr"))
            foreach (XmlAttribute attribute in node.Attributes!) attributes.Set(attribute.Name, attribute.Value);

        int count = 0;
        foreach (XmlNode child in node.ChildNodes)
        {
            if (child is XmlText text) table.Set(++count, text.Value);
            if (child is not XmlElement) continue;
            using var inner = table.AddTable(++count);
            ReadXmlToTable(child, inner);
        }

        if (node.HasChildNodes) table.Set("count", count);
    }
}
