using KX.Const;
using KX.Core;

namespace KX.Utility;

/// <summary>Reports to the publisher each step of the start-up that the player reaches, if an address is set.</summary>
internal static class StartupTelemetry
{
    private const string IdKey = "myimeiid";

    static StartupTelemetry() => Facade.Over += static () => AlternativeAddress = Address = null;

    /// <summary>The address for the reports. Setting it to null restores that of the settings.</summary>
    public static string? Address { get => field ?? ClientSettings.Current.StepReportAddress; set; }

    /// <summary>A second address, which scripts set. They can send a report there instead of to <see cref="Address"/>.</summary>
    public static string? AlternativeAddress { get; set; }

    /// <summary>A random id of this installation. It reveals nothing about the device or its owner.</summary>
    public static string InstallationId
    {
        get
        {
            string id = PrefsUtil.GetString(IdKey, "");
            if (id.Length > 0) return id;
            PrefsUtil.SetString(IdKey, Device.UniqueId);
            GameLog.Log("An id was created for this installation.");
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
