using Engine.Assets;
using Engine.UI.Fonts;
using Framework;
using KX.Const;
using KX.Core;
using KX.Game;
using Scripting;

namespace KX.Utility;

// Memory, and what is made ready or copied ahead of its use.
public static partial class PUtil
{
    /// <summary>Frees what nobody uses: pooled copies first, then the assets behind them, then what is left of both in code and scripts. The system gets it back.</summary>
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

    /// <summary>Scripts call it when a preview ends. Its animations are assets like all others, and go with them.</summary>
    [Exposed]
    public static void ClearPreviewAnimation()
    {
    }

    /// <summary>Lets go of a table of the scripts.</summary>
    [Exposed] public static void LuaDispose(LuaTable? t) => t?.Dispose();

    /// <summary>Draws the characters that a font is known to need ahead of their use.</summary>
    [Exposed] public static void InitFontTexture(string fontName) => FontCharactersAssets.Prepare(fontName);

    /// <summary>Whether pictures are graded: on all devices but the model that a setting names.</summary>
    [Exposed]
    public static bool isOpenColorGrade() =>
        ClientSettings.Current.UngradedModel is not { Length: > 0 } model || !mobilName.Contains(model);

    /// <summary>Copies the public fields and properties that two objects share by name.</summary>
    public static void Mapper<TTarget, TSource>(TSource b, ref TTarget a) where TSource : notnull where TTarget : notnull => Members.Copy(b, ref a);
}
