using KX.Const;
using KX.Core;

namespace KX.Utility;

/// <summary>Tells the publisher how far players get, when there is an address for it. Nobody waits for the answer.</summary>
internal static class StartupTelemetry
{
    private const string IdKey = "myimeiid";

    static StartupTelemetry() => Facade.Over += static () => FirstAddress = Address = null;

    /// <summary>Where steps are told, and where some were before. Until scripts name another, it is that of the settings.</summary>
    public static string? Address { get => field ?? ClientSettings.Current.StepReportAddress; set; }

    public static string? FirstAddress { get; set; }

    /// <summary>Stands for this installation. It is made up, and says nothing about the machine or its owner.</summary>
    public static string InstallationId
    {
        get
        {
            string id = PrefsUtil.GetString(IdKey, "");
            if (id.Length > 0) return id;
            PrefsUtil.SetString(IdKey, Device.UniqueId);
            GameLog.Log("This installation has its id now.");
            return Device.UniqueId;
        }
    }

    public static void Send(int step) => Send(step, Address);

    public static void Send(int step, string? address)
    {
        if (string.IsNullOrEmpty(address)) return;
        var form = new WebForm()
            .Add("type", step.ToString())
            .Add("id", InstallationId)
            .Add("device", DeviceInfo.device.ModelName)
            .Add("version", Application.Version);
        WebCall.Post(address, form).Send();
    }
}
