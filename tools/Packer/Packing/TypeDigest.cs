using System.Text;

namespace Packer.Packing;

/// <summary>Creates digests of the stored members of types, to notice when stored values are out of date.</summary>
internal static class TypeDigest
{
    public static NamedDigest Of(Type type)
    {
        var text = new StringBuilder();
        Describe(type, text, []);
        return NamedDigest.Of(StoredTypeNames.Of(type), text.ToString());
    }

    private static void Describe(Type type, StringBuilder into, HashSet<Type> seen)
    {
        if (!seen.Add(type)) return;
        foreach (var member in TypeModel.Of(type).Members)
        {
            into.Append(member.Name).Append(':').Append(ValueFormat.Of(member.Type).Signature).Append(member.Type.Name).Append(';');
            var inner = member.Type;
            while (StoredTypes.ElementOf(inner) is { } element) inner = element;
            if (StoredTypes.IsRecord(inner)) Describe(inner, into, seen);
        }
    }
}
