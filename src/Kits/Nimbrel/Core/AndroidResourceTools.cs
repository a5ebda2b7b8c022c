namespace Nimbrel;

/// <summary>Finds resources in an Android package.</summary>
public static class AndroidResourceTools
{
    /// <summary>Returns the id of a resource; 0 if there is none, or if the type is no <see cref="AndroidResourceType"/>.</summary>
    public static int GetResourceID(string resName, string typeName) => AndroidResourceType.Valied(typeName) ? Nimbrel.Library.nimbrel_utils_get_res_id(resName, typeName) : 0;
}

public static class AndroidResourceType
{
    public const string ID = "id";
    public const string Layout = "layout";
    public const string Drawable = "drawable";
    public const string Menu = "menu";
    public const string String = "string";
    public const string Style = "style";

    public static bool Valied(string typeName) => typeName is ID or Layout or Drawable or Menu or String or Style;
}
