/*
 * Passes calls for the login queue to Nimbrel.Library and raises events from its callbacks. The
 * bool of a call is the library's immediate reply; the player's position and the final token come
 * through QueueStatusEvent and QueueFinishedEvent. All callers share one instance, and so its
 * event subscriptions.
 */
namespace Nimbrel;

/// <summary>The login queue of the cloud kit.</summary>
public sealed class QueueService : CorvaleObject, IQueueService
{
    private static QueueService? instance;

    private QueueService()
    {
        Reflectible = true;
        init();
    }

    public static QueueService Instance => instance ??= new QueueService();

    public event Action<Result, QueueStatusInfo>? QueueStatusEvent;
    public event Action<Result, QueueFinishedInfo>? QueueFinishedEvent;

    /// <summary>
    /// Null info or a failed Encode gives false without reaching the library, since each &amp;&amp;
    /// stops at the first false.
    /// </summary>
    public bool Initialize(QueueInitInfo? info) =>
        info is not null && info.Encode(out byte[]? bytes) && Nimbrel.Library.nimbrel_queue_initialize(bytes!);

    public bool JoinQueue(string zoneId, string queueFlag) => Nimbrel.Library.nimbrel_queue_join(zoneId, queueFlag);

    public bool ExitQueue() => Nimbrel.Library.nimbrel_queue_exit();

    public void Update() => Nimbrel.Library.nimbrel_queue_update();

    public bool IsServiceEnabled() => Nimbrel.Library.nimbrel_queue_is_service_enabled();

    // ---- Callbacks, which the kit calls by name --------------------------------------------------------------

    private void OnQueueStatusProc(int error, byte[] record) => Raise(QueueStatusEvent, error, record);

    /// <summary>
    /// The kit finds this by name, so a rename would silence QueueFinishedEvent.
    /// </summary>
    private void OnQueueFinishedProc(int error, byte[] record) => Raise(QueueFinishedEvent, error, record);
}
