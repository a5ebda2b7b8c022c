namespace KX.Game;

/// <summary>Gets the object of an effect while the game goes on.</summary>
public class EffectLoadTask(string bundlePath, string assetName) : PrefabLoadTask(bundlePath, assetName, null);
