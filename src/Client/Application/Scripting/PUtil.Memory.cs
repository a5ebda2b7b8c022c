using Engine.Assets;
using Engine.UI.Fonts;
using Framework;
using KX.Const;
using KX.Core;
using KX.Game;
using Scripting;

namespace KX.Utility;

// Freeing memory, preparing fonts, copying members.
public static partial class PUtil
{
    /// <summary>
    /// Frees unused memory: ends preloading, destroys unused pooled instances, unloads unused assets, and collects the garbage of code and scripts.
    /// </summary>
    [Exposed]
    public static void ClearMemory()
    {
        AssetPreloader.End();
        AppFacade.spawnPool.OrNull()?.ClearUnusedPrefabPool();
        ResourceManager.ClearMemory();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        AppFacade.luaManager.OrNull()?.LuaGC((int)CollectorAction.Collect);
        NativeHeap.ReturnFree();
    }

    /// <summary>Does nothing: scripts call it when a preview ends, but its animations are unloaded like all other assets.</summary>
    [Exposed]
    public static void ClearPreviewAnimation()
    {
    }

    /// <summary>Releases a reference to a script table.</summary>
    [Exposed] public static void LuaDispose(LuaTable? t) => t?.Dispose();

    /// <summary>Renders the characters that are listed for a font into its texture, before they are used.</summary>
    [Exposed] public static void InitFontTexture(string fontName) => FontCharactersAssets.Prepare(fontName);

    /// <summary>Whether scripts should use colour grading: on all devices but the models named in the settings.</summary>
    [Exposed]
    public static bool isOpenColorGrade() =>
        ClientSettings.Current.UngradedModel is not { Length: > 0 } model || !mobilName.Contains(model);

    /// <summary>Copies the public fields and properties of <paramref name="b"/> to those of the same name in <paramref name="a"/>.</summary>
    public static void Mapper<TTarget, TSource>(TSource b, ref TTarget a) where TSource : notnull where TTarget : notnull => Members.Copy(b, ref a);
}
