/*
 * Names the numbers that the library's functions return at once, which NimbrelVoiceEngine casts
 * without a check. The outcome of a longer operation arrives later as a CompleteCode, so Succ from
 * such a call doesn't tell how the operation ends.
 */
namespace Nimbrel.Chorvox;

/// <summary>The immediate result of a call to the voice kit.</summary>
public enum ErrorNo
{
    Succ = 0,

    // ---- Use -------------------------------------------------------------------------------------------------

    ParseJSON = 4096,
    ParamNULL = 4097,
    /// <summary>
    /// Also returned by the engine's Init itself, without a call to the library, as long as no
    /// SetAppInfo has succeeded.
    /// </summary>
    NeedSetAppInfo = 4098,
    InitErr = 4099,
    RecordingErr = 4100,
    PollBuffErr = 4101,
    ModeStateErr = 4102,
    ParamInvalid = 4103,
    OpenFileErr = 4104,
    /// <summary>
    /// Also returned by the engine itself for calls that it holds back before Init.
    /// </summary>
    NeedInit = 4105,
    EngineErr = 4106,
    PollMsgParseErr = 4107,
    /// <summary>
    /// Means an empty queue, not a failure; the engine's Poll turns it into Succ.
    /// </summary>
    PollMsgNo = 4108,
    ModeErr = 4109,

    // ---- Rooms -----------------------------------------------------------------------------------------------

    RealtimeStateErr = 8193,
    JoinErr = 8194,
    QuitRoomNameErr = 8195,
    OpenMicNotAnchorErr = 8196,
    CreateRoomErr = 8197,
    NoRoom = 8198,
    QuitRoomErr = 8199,
    AlreadyInTheRoom = 8200,

    // ---- Messages --------------------------------------------------------------------------------------------

    AuthKeyErr = 12289,
    PathAccessErr = 12290,
    PermissionMicErr = 12291,
    NeedAuthKey = 12292,
    UploadErr = 12293,
    HttpBusy = 12294,
    DownloadErr = 12295,
    SpeakerErr = 12296,
    OrskPlaySoundErr = 12297,
    Authing = 12298,
    Limit = 12299,
    NothingToReport = 12300,

    // ---- Other -----------------------------------------------------------------------------------------------

    InternalOrskErr = 20481,
    InternalVisitErr = 20482,
    InternalUsed = 20483,
    BadServer = 24577,
    STTing = 28673,
    ChangeRole = 32769,
    ChangingRole = 32770,
    NotInRoom = 32771,
    Coordinate = 36865,
    SmallRoomName = 36866,
    CoordinateRoomNameErr = 36867,
    SaveDataDownloading = 40961,
    SaveDataIndexNotFound = 40962,
}
