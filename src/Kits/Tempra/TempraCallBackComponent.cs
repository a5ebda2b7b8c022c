using System.Globalization;

namespace com.quorlane.tempra;

/// <summary>Receives the messages of the performance kit, which are strings.</summary>
public sealed class TempraCallBackComponent : Behaviour
{
    /// <summary>
    /// Starts recording the frame rate with the settings of a message "status|message|drop|bad|poor|fair|milliseconds", like "0|ok|20|15|25|30|3000".
    /// </summary>
    /// <remarks>The drop and the limits are in frames per second. With a status below 0, nothing starts, and the second field is logged.</remarks>
    public void TempraStartCallback(string config)
    {
        if (config.Split('|') is not { Length: 7 } parts) return;
        if (int.TryParse(parts[0], CultureInfo.InvariantCulture, out int status) && status < 0)
        {
            Log.Info(parts[1], nameof(Tempra));
            return;
        }

        int[] numbers = [.. parts.Skip(2).Select(static part => int.TryParse(part, CultureInfo.InvariantCulture, out int number) ? number : int.MinValue)];
        if (numbers is [>= 1 and var drop, > int.MinValue and var bad, > int.MinValue and var poor, > int.MinValue and var fair, >= 1 and var spacing])
            Tempra.StartFps(-drop, bad, poor, fair, spacing);
    }

    public void TempraQualityCallback(string qualityString) => Tempra.sQualityNotifyEvent?.Invoke(qualityString);

    /// <summary>Passes a log message "code_text_text" to <see cref="Tempra.sLogNotifyEvent"/>, with 0 for a code that is not a number. Ignores
    /// messages with fewer or more parts.</summary>
    public void TempraLogCallback(string logString)
    {
        if (logString.Split('_') is not [var code, var first, var second]) return;
        Tempra.sLogNotifyEvent?.Invoke(int.TryParse(code, CultureInfo.InvariantCulture, out int number) ? number : 0, first, second);
    }
}
