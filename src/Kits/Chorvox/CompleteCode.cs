/*
 * Names the second number in each notification that NimbrelVoiceEngine.Poll reads, which the
 * engine casts and hands to its events. The cast checks nothing, so a handler can receive a number
 * without a name here. The numbers overlap with those of ErrorNo: 4097 is NetErr here but
 * ParamNULL there, so a value must not be cast from one enum to the other.
 */
namespace Nimbrel.Chorvox;

/// <summary>The final result of an asynchronous operation of the voice kit.</summary>
public enum CompleteCode
{
    NetErr = 4097,
    Unknown = 4098,
    InternalErr = 4099,
    BusinessNotFound = 4100,

    // ---- Rooms -----------------------------------------------------------------------------------------------

    JoinRoomSucc = 8193,
    JoinRoomTimeout = 8194,
    JoinRoomSVRErr = 8195,
    JoinRoomUnknown = 8196,
    JoinRoomRetryFail = 8197,
    QuitRoomSucc = 8198,
    RoomOffline = 8199,
    /// <summary>
    /// Success has no common value: a role change, a join and an upload each have their own, so a
    /// handler must compare with the one for its operation.
    /// </summary>
    RoleSucc = 8200,
    RoleTimeout = 8201,
    /// <summary>
    /// The numbers jump here from 8201 to 8208, in hexadecimal from 2009 to 2010, so the explicit
    /// values must stay.
    /// </summary>
    RoleMaxAnchor = 8208,
    RoleNoChange = 8209,
    RoleSvrErr = 8210,

    // ---- Messages --------------------------------------------------------------------------------------------

    MessageKeyAppliedSucc = 12289,
    MessageKeyAppliedTimeout = 12290,
    MessageKeyAppliedSVRErr = 12291,
    MessageKeyAppliedUnknown = 12292,
    UploadRecordDone = 12293,
    UploadRecordError = 12294,
    DownloadRecordDone = 12295,
    DownloadRecordError = 12296,
    PlayFileDone = 12297,

    // ---- Speech to text --------------------------------------------------------------------------------------

    STTSucc = 16385,
    STTTimeout = 16386,
    STTAPIErr = 16387,
    RSTTSucc = 20481,
    RSTTTimeout = 20482,
    RSTTAPIErr = 20483,
    RSTTRetry = 20484,

    // ---- Other -----------------------------------------------------------------------------------------------

    ReportSucc = 24577,
    DataError = 24578,
    Punished = 24579,
    NotPunished = 24580,
    KeyDeleted = 24581,
    SaveDataSucc = 28673,
    RoomMemberInRoom = 32769,
    RoomMemberOutRoom = 32770,
    UploadReportInfoErr = 36865,
    UploadReportInfoTimeout = 36866,
    StSucc = 40961,
    StHttpErr = 40962,
    StServerErr = 40963,
    StInvalidJson = 40964,
    RtTranslateSucc = 49153,
    RtTranslateServerErr = 49154,
    MagicVoiceSucc = 53249,
    MagicVoiceServerErr = 53250,
}
