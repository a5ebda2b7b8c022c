using KX.Const;

namespace KX.Core;

/// <summary>A desktop computer. It reports its hardware and network, and has no notch and no positioning.</summary>
internal sealed class DesktopDevice : IDevice
{
    private const long Megabyte = 1 << 20;

    public int PlatformId => ClientSettings.Current.PlatformId;

    public int ChannelId => ClientSettings.Current.ChannelId;

    public string ModelName => Device.Model;

    public string CpuName => Device.Processor;

    public long? TotalMemory => Device.Memory * Megabyte;

    public long? FreeStorage => Device.FreeStorage(Folders.Lasting);

    public float? BatteryLevel => Device.BatteryLevel is >= 0 and var level ? level : null;

    public int? NetworkType => (int)Engine.Platform.Network.Reachability;

    public void CopyText(string text) => Application.Clipboard = text;

    /// <summary>Copies an image file to the game's own folder in the user's picture folder, and replaces one of the same name.</summary>
    public void SavePicture(string path, string name)
    {
        string pictures = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify), AppDomain.CurrentDomain.FriendlyName);
        Directory.CreateDirectory(pictures);
        File.Copy(path, SafePath.Combine(pictures, Path.GetFileName(name)), overwrite: true);
    }

    public void Restart() => Application.Restart();
}
