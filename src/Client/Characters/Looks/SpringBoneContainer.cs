using Engine.Rendering;

namespace KX.Game;

/// <summary>
/// Enables the spring bones of one character, such as hair and cloaks, while it is visible near the camera. The number of active spring bones of
/// all characters is limited.
/// </summary>
[Exposed]
public sealed class SpringBoneContainer : Behaviour
{
    private const float Interval = 0.2f;

    private static readonly HashSet<SpringBoneContainer> sSpringBonesContainerSet = [];
    private static int sAllActiveSpringBonesCount;

    private readonly Dictionary<string, SpringBoneEx[]> dbDic = [];
    private readonly List<Renderer> renderers = [];
    private int activeSpringBonesCount;
    private double mTime;
    private bool mIsEnable;

    /// <summary>
    /// The maximum number of active spring bones of all characters together. Only checked when those of a character are enabled, not when it gets
    /// more of them later.
    /// </summary>
    [Exposed] public static int maxBoneCount { get; set; } = 5;

    /// <summary>The distance from the camera beyond which spring bones are disabled, in metres.</summary>
    [Exposed] public static float disableDistance { get; set; } = 30;

    /// <summary>Replaces the spring bones of one part of the character, and disables the previous ones.</summary>
    [Exposed]
    public void AddBoneArray(string key, SpringBoneEx[] bones)
    {
        if (dbDic.TryGetValue(key, out var known)) Enable(known, false);
        dbDic[key] = bones;
        CalculateSpringBonesCount();
        EnableSpringBones(mIsEnable);
    }

    /// <summary>Copies the spring bones of a part, such as hair or a cloak, to the skeleton's bones of the same names.</summary>
    internal void AddBonesOf(GameObject part, string key, SkeletonView skeleton)
    {
        var brought = new List<SpringBoneEx>();
        part.GetComponentsInChildren(brought, includeInactive: true);
        var bones = new List<SpringBoneEx>();
        foreach (var source in brought)
        {
            if (skeleton.GetBone(source.GameObject.Name) is not { } bone) continue;
            var spring = bone.GameObject.GetOrAddComponent<SpringBoneEx>();
            spring.Copy(source);
            bones.Add(spring);
        }

        AddBoneArray(key, [.. bones]);
    }

    /// <summary>Disables and removes all spring bones, since the skeleton is removed.</summary>
    public void Clear()
    {
        EnableSpringBones(false);
        dbDic.Clear();
        activeSpringBonesCount = 0;
    }

    [Exposed]
    public void EnableSpringBones(bool enable)
    {
        mIsEnable = enable;
        foreach (var bones in dbDic.Values) Enable(bones, enable);
        CalculateAllActiveSpringBonesCount();
    }

    [Exposed] public int GetActiveSpringBonesCount() => mIsEnable ? activeSpringBonesCount : 0;

    [Exposed]
    public void CalculateSpringBonesCount() =>
        activeSpringBonesCount = dbDic.Values.Sum(static bones => bones.Sum(static bone => bone ? bone.SpringBonesCount : 0));

    [Exposed]
    public void CalculateAllActiveSpringBonesCount() =>
        sAllActiveSpringBonesCount = sSpringBonesContainerSet.Sum(static container => container.GetActiveSpringBonesCount());

    /// <summary>Enables or disables the spring bones by distance and visibility, at most five times per second.</summary>
    [Exposed]
    public void UpdateState()
    {
        if (Time.RealTime - mTime < Interval || Camera.Main is not { } camera) return;
        mTime = Time.RealTime;
        bool isNear = activeSpringBonesCount > 0 && Vector3.Distance(Transform.Position, camera.Transform.Position) < disableDistance && IsVisible();
        if (isNear == mIsEnable || (isNear && activeSpringBonesCount + sAllActiveSpringBonesCount > maxBoneCount)) return;
        EnableSpringBones(isNear);
    }

    protected override void OnAdded() => sSpringBonesContainerSet.Add(this);

    protected override void OnFrame() => UpdateState();

    protected override void OnDisable() => EnableSpringBones(false);

    protected override void OnDestroy()
    {
        sSpringBonesContainerSet.Remove(this);
        CalculateAllActiveSpringBonesCount();
    }

    private bool IsVisible()
    {
        renderers.Clear();
        GetComponentsInChildren(renderers);
        return renderers.Exists(static renderer => renderer.IsVisible);
    }

    private static void Enable(SpringBoneEx[] bones, bool enable)
    {
        foreach (var bone in bones)
            if (bone) bone.Enabled = enable;
    }
}
