using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// What scripts of earlier versions still call, and what they may add to objects by name.
public partial class UIManager
{
    private static readonly Dictionary<string, Type> addable =
        new[] { typeof(MessageBox), typeof(LuaUIView), typeof(UICacheMark), typeof(UIImageAtlas), typeof(TopLogo) }.ToDictionary(static type => type.Name);

    /// <summary>Adds one of the interface's own components.</summary>
    [Exposed]
    public void AddComponent(string className, GameObject go)
    {
        if (addable.TryGetValue(className, out var type)) go.AddComponent(type);
        else GameLog.LogError(TAG, $"Scripts can't add a {className} by its name.");
    }

    [Exposed] public bool ContainsSprite(string atlasName, string spriteName) => true;

    [Exposed]
    public void AddAtlas(string atlasName)
    {
    }

    [Exposed]
    public void ClearAtlas(string atlasName)
    {
    }

    [Exposed]
    public void UnloadUIItemBundles(UIView view)
    {
    }

    [Exposed]
    public void TryFreeDeactivedPool()
    {
    }

    [Exposed]
    public void TryFreeActivedPool()
    {
    }

    /// <summary>Plates find their places by themselves.</summary>
    [Exposed]
    public void ResetTopLogo(float delay)
    {
    }

    [Exposed]
    public void SpareFuncA()
    {
    }

    [Exposed]
    public void SpareFuncB(string text, int number)
    {
    }

    [Exposed]
    public void SpareFuncC(LuaTable table)
    {
    }
}
