using Engine.Graphics;
using Engine.Rendering;
using KX.Game;
using KX.Utility;

namespace Framework;

/// <summary>Lets hundreds of instances of a mesh fly from a wide disc to one point ahead, all in one draw call.</summary>
public class EffectXiFengCi : Behaviour
{
    private static readonly PropertyId sizeId = "_Size", startRotationYId = "_StartRotationY", mainTexture = "_MainTex", tint = "_TintColor", clipId = "_Clip",
        places = "_Pos", turns = "_Angle", alphas = "_EffectAlpha";

    // ---- Movement --------------------------------------------------------------------------------------------

    public float radius = 2;

    /// <summary>Half the angle at the tip of the cone of flight paths, in degrees. Its base has the <see cref="radius"/>.</summary>
    public float angle = 12;

    /// <summary>The flight speed of the instances in units per second.</summary>
    public float speed = 20;

    /// <summary>The total number of mesh instances that fly.</summary>
    public int totalCount;

    /// <summary>The number of mesh instances that start at the same time.</summary>
    public int initPerFrame;

    /// <summary>The time from one start of mesh instances to the next, in sixtieths of a second.</summary>
    public int intervalFrame = 1;
    public List<XifengciData> xifengciDatas = [];

    // ---- Appearance ------------------------------------------------------------------------------------------

    public Mesh? mesh;

    /// <summary>The material of the mesh instances; if null, one with the shader <see cref="_shaderName"/> is created.</summary>
    public Material? material;
    public string _shaderName = "SRP/Effect/XiFengCiRender";
    public Texture? texture;
    public Color TintColor = Color.White;
    public Vector3 size = Vector3.One;
    public float startRotationY;
    public float clip = 10;

    // ---- Alpha -----------------------------------------------------------------------------------------------

    /// <summary>The alpha of mesh instances in flight, unless they fade.</summary>
    public float defaultStartAlpha = 1;

    /// <summary>The alpha of mesh instances in their first frame and at the end point.</summary>
    public float defaultEndAlpha;

    /// <summary>
    /// Whether instances fade in flight: from <see cref="startAlpha"/> to <see cref="endAlpha"/>, or in the stages of <see cref="matAlphaOutDatas"/>
    /// if there are any.
    /// </summary>
    public bool isOpenFadeOut;
    public float fadeStartTime;
    public float fadeOutTime;
    public float startAlpha = 1;

    /// <summary>The alpha at the end of the fade, and of instances that have not started.</summary>
    public float endAlpha;
    public List<MatAlphaOutData> matAlphaOutDatas = [];

    /// <summary>
    /// Whether to use fixed settings: start alphas of 1, end alphas of 0, and an <see cref="intervalFrame"/> of 1. Instances then fade only if
    /// <see cref="fadeOutTime"/> isn't 0.
    /// </summary>
    public bool isBasic;

    private readonly MaterialBlock block = new();
    private readonly MatAlphaOutData single = new();
    private XiFengCiInspectorInfo[] propertyInfo = [];
    private Vector4[] propertyPos = [];
    private Vector4[] propertyAngle = [];
    private float[] propertyAlpha = [];
    private Material? worn;
    private Vector3 piovtPoint;
    private IntervalTimer timer;
    private int curShowCount;

    protected override void OnAdded()
    {
        piovtPoint = new Vector3(0, 0, XifengciData.GetConeHeight(radius, angle));
        propertyInfo = new XiFengCiInspectorInfo[totalCount];
        (propertyPos, propertyAngle, propertyAlpha) = (new Vector4[totalCount], new Vector4[totalCount], new float[totalCount]);
        worn = material ? new Material(material) : new Material(ShaderEx.Find(_shaderName));
        worn.IsInstanced = true;
        worn.SetVector(sizeId, new Vector4(size, 0));
        worn.SetFloat(startRotationYId, startRotationY);
        if (texture) worn.SetTexture(mainTexture, texture);
        worn.SetColor(tint, TintColor);
        worn.SetFloat(clipId, clip);
        if (isBasic) (defaultStartAlpha, defaultEndAlpha, startAlpha, endAlpha, intervalFrame) = (1, 0, 1, 0, 1);
        (single.fadeStartTime, single.fadeOutTime, single.startAlpha, single.endAlpha) = (fadeStartTime, fadeOutTime, startAlpha, endAlpha);
    }

    protected override void OnEnable()
    {
        curShowCount = 0;
        timer.Begin(atOnce: true);
        Array.Clear(propertyInfo);
        XifengciData.SetHeight(Transform, xifengciDatas);
    }

    protected override void OnFrame()
    {
        if (!mesh || totalCount == 0) return;
        if (curShowCount < totalCount) curShowCount = Math.Min(curShowCount + (timer.Advance(intervalFrame * IntervalTimer.Frame) * initPerFrame), totalCount);
        int seen = 0;
        for (int i = 0; i < totalCount; i++)
        {
            ref var one = ref propertyInfo[i];
            float alpha = i < curShowCount ? Fly(ref one) : endAlpha;
            if (alpha <= 0) continue;
            (propertyAlpha[seen], propertyPos[seen], propertyAngle[seen++]) = (alpha, new Vector4(one.pos, 0), one.angle);
        }

        if (seen == 0) return;
        block.SetVectors(places, propertyPos.AsSpan(0, seen));
        block.SetVectors(turns, propertyAngle.AsSpan(0, seen));
        block.SetFloats(alphas, propertyAlpha.AsSpan(0, seen));
        var reach = new Vector3(radius, radius, 0) + (mesh.Bounds.Extents.Length() * size);
        FrameDraws.DrawSwarm(mesh, seen, Transform.WorldMatrix, new Bounds(-reach, piovtPoint + reach), worn!, block, GameObject.Layer);
    }

    protected override void OnDestroy() => EngineObject.Destroy(worn);

    /// <summary>Moves an instance towards the end point, or places it on the start disc in its first frame. Returns its alpha.</summary>
    private float Fly(ref XiFengCiInspectorInfo one)
    {
        if (!one.isInited)
        {
            one.isInited = true;
            one.pos = XifengciData.GetRandomPointOnDisc(radius);
            one.angle = GetShaderRotation(piovtPoint - one.pos);
            if (isOpenFadeOut) BeginStage(ref one);
            return defaultEndAlpha;
        }

        if (!one.isFinished)
        {
            one.pos = Mathx.MoveTowards(one.pos, piovtPoint, speed * Time.DeltaTime);
            one.isFinished = Mathx.AreEqual(one.pos, piovtPoint);
        }

        if (one.isFinished) return defaultEndAlpha;
        return isOpenFadeOut && !(isBasic && fadeOutTime == 0) ? Fade(ref one) : defaultStartAlpha;
    }

    /// <summary>Returns the rotation from the flight direction back to +z, as a quaternion for the shader: w, x, y, z.</summary>
    private static Vector4 GetShaderRotation(Vector3 way)
    {
        var turn = Mathx.FromToRotation(Vector3.UnitZ, way);
        return new Vector4(turn.W, -turn.X, -turn.Y, -turn.Z);
    }

    // ---- Fading ----------------------------------------------------------------------------------------------

    private MatAlphaOutData StageOf(in XiFengCiInspectorInfo one) => matAlphaOutDatas.Count > 0 ? matAlphaOutDatas[one.curMatAlphaOutIndex] : single;

    private void BeginStage(ref XiFengCiInspectorInfo one)
    {
        one.clock.Begin();
        one.curAlpha = one.startAlpha = StageOf(one).From(one.curAlpha);
    }

    private float Fade(ref XiFengCiInspectorInfo one)
    {
        var stage = StageOf(one);
        if (stage.fadeStartTime < 0) return one.curAlpha;
        float progress = one.clock.Advance(stage.fadeStartTime, stage.fadeOutTime, Time.DeltaTime);
        if (progress >= 0) one.curAlpha = Mathx.Lerp(one.startAlpha, stage.To, progress);
        if (progress >= 1 && one.curMatAlphaOutIndex + 1 < matAlphaOutDatas.Count)
        {
            one.curMatAlphaOutIndex++;
            BeginStage(ref one);
        }

        return one.curAlpha;
    }

    /// <summary>One mesh instance, with its position in the local space of the effect and the progress of its fade.</summary>
    private struct XiFengCiInspectorInfo
    {
        public Vector3 pos;
        public Vector4 angle;
        public bool isInited;
        public bool isFinished;
        public FadeClock clock;
        public float startAlpha;
        public float curAlpha;
        public int curMatAlphaOutIndex;
    }
}

/// <summary>Rotates its object randomly about the chosen axes, each time it is enabled.</summary>
public class EffectRandomRotate : Behaviour
{
    public bool isRandomX;
    public bool isRandomY;
    public bool isRandomZ;

    protected override void OnEnable()
    {
        var angles = Transform.EulerAngles;
        Transform.EulerAngles = new Vector3(Turn(isRandomX, angles.X), Turn(isRandomY, angles.Y), Turn(isRandomZ, angles.Z));
    }

    private static float Turn(bool isRandom, float angle) => isRandom ? SharedRandom.Range(-180f, 180f) : angle;
}
