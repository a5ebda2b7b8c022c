using KX.Core;
using Scripting;

namespace KX.Manager;

// Members for scripts of earlier versions, without effect.
public partial class UIManager
{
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

    /// <summary>Without effect: the positions of name plates are updated each frame.</summary>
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
