using KX.Utility;

namespace KX.Game;

/// <summary>A group of homing projectiles. They rise around the effect one after the other; then each flies to the target and explodes.</summary>
[Exposed]
public class DubuyaoCtrl : EffectSelfMoveBase
{
    /// <summary>Seconds between the starts of two projectiles.</summary>
    public float createInterval;
    public int effectMinCount = 5;
    public int effectMaxCount = 10;

    /// <summary>
    /// Whether projectiles start at random positions within <see cref="radius"/>, and may rise first. Otherwise, all start in the centre, and stay
    /// there for the duration of the rise.
    /// </summary>
    public bool isRandomCreate = true;
    public float radius = 3;

    // ---- Rising ----------------------------------------------------------------------------------------------

    public bool isHaveFlyToUp = true;
    public float upFlyHeightMin;
    public float upFlyHeightMax = 3;
    public float upHeightMax = 4;

    /// <summary>Whether the rise takes <see cref="flyToUpTime"/>, instead of having the speed <see cref="flyToUpSpeed"/>.</summary>
    public bool isflyToUpUseTime = true;
    public float flyToUpTime = 0.6f;
    public float flyToUpSpeed = 10;

    // ---- Flight to the target --------------------------------------------------------------------------------

    public bool isflyToTargetTime = true;
    public float flyToTargetTime = 0.6f;
    public float flyToTargetSpeed = 15;
    public bool isNeedLookTarget = true;

    /// <summary>The offset of the aim point from the target, in the target's local space.</summary>
    public Vector3 targetOffset;

    /// <summary>All projectiles created so far, which later uses of the effect reuse.</summary>
    [Runtime] public List<EffectData> effectDatas = [];

    /// <summary>The projectiles of the current use of the effect.</summary>
    [Runtime] public List<EffectData> useEffectDatas = [];

    private IntervalTimer timer;
    private int showIndex;

    public override void OnAwake() => type = 4;

    public override void OnSelfEnable()
    {
        BeginShow();
        if (!effectTra) return;
        effectTra.GameObject.SetActive(false);
        foreach (var piece in effectDatas) piece.Rest();
        int count = SharedRandom.Range(effectMinCount, effectMaxCount + 1);
        while (effectDatas.Count < count) effectDatas.Add(new EffectData(this));
        useEffectDatas.Clear();
        for (int i = 0; i < count; i++) useEffectDatas.Add(effectDatas[i]);
        showIndex = 0;
        timer.Begin(atOnce: true);
    }

    public override void OnSelfUpdate()
    {
        // Those that are still waiting at the end never start: nothing would move them any more.
        for (int due = isShowOver ? 0 : timer.Advance(createInterval); due > 0 && showIndex < useEffectDatas.Count; due--) Release(useEffectDatas[showIndex++]);
        bool isTimeUp = Time.GameTime >= bombTime;
        if (!isShowOver) Advance(isTimeUp);
        if (isTimeUp) CountAfterShow();
    }

    private void Advance(bool isTimeUp)
    {
        isShowOver = isTimeUp;
        foreach (var piece in useEffectDatas)
        {
            if (!piece.isUse) continue;
            piece.Advance(Time.DeltaTime);
            if (isShowOver && isAutoBomb) piece.Bomb();
            if (isShowOver && isAutoCloseEff) piece.Hide();
        }
    }

    public override void OnSelfDisable()
    {
        base.OnSelfDisable();
        foreach (var piece in effectDatas) piece.Rest();
    }

    private void Release(EffectData piece)
    {
        float height = 0;
        if (isRandomCreate)
        {
            var place = SharedRandom.InsideUnitCircle * radius;
            piece.effectTra.LocalPosition = new Vector3(place.X, 0, place.Y);
            if (isHaveFlyToUp) height = MathF.Min(SharedRandom.Range(upFlyHeightMin, upFlyHeightMax), upHeightMax);
        }

        piece.Begin(height, target);
    }

    /// <summary>One projectile of the group, with its explosion.</summary>
    public sealed class EffectData
    {
        private readonly DubuyaoCtrl swarm;
        private Vector3 flyToUpPos;
        private Vector3 startFlyPos;
        private Transform? target;
        private float flyToUpTime;
        private float flyToTargetTime;
        private float curTime;
        private bool isFlyToUp;
        private bool isBomb;
        private bool isOver;

        internal EffectData(DubuyaoCtrl swarm)
        {
            this.swarm = swarm;
            effectTra = Copy(swarm.effectTra!.GameObject).Transform;
            bombObj = swarm.bombObj ? Copy(swarm.bombObj) : null;
        }

        public Transform effectTra { get; }

        public GameObject? bombObj { get; }

        public bool isUse { get; private set; }

        internal void Begin(float height, Transform? target)
        {
            this.target = target;
            startFlyPos = effectTra.Position;
            flyToUpPos = startFlyPos + new Vector3(0, height, 0);
            flyToUpTime = swarm is { isHaveFlyToUp: true, isflyToUpUseTime: false, flyToUpSpeed: > 0 } ? height / swarm.flyToUpSpeed : swarm.flyToUpTime;
            flyToTargetTime = swarm is { isflyToTargetTime: false, flyToTargetSpeed: > 0 } && target ? Vector3.Distance(flyToUpPos, target.Position) / swarm.flyToTargetSpeed : swarm.flyToTargetTime;
            (isUse, isFlyToUp, isOver, isBomb, curTime) = (true, true, false, false, 0);
            effectTra.GameObject.SetActive(true);
            bombObj.OrNull()?.SetActive(false);
        }

        internal void Rest()
        {
            isUse = false;
            Hide();
            effectTra.ResetValue();
            bombObj.OrNull()?.SetActive(false);
        }

        internal void Hide() => effectTra.GameObject.SetActive(false);

        internal void Advance(float seconds)
        {
            if (isOver) return;
            curTime += seconds;
            if (isFlyToUp) Rise();
            else Fly();
        }

        internal void Bomb()
        {
            if (isBomb) return;
            isBomb = true;
            Hide();
            if (!bombObj) return;
            bombObj.Transform.Position = effectTra.Position;
            bombObj.SetActive(true);
        }

        private void Rise()
        {
            float progress = ShareOf(flyToUpTime);
            effectTra.Position = Vector3.Lerp(startFlyPos, flyToUpPos, progress);
            if (progress < 1) return;
            (startFlyPos, curTime, isFlyToUp) = (flyToUpPos, 0, false);
        }

        private void Fly()
        {
            if (!target)
            {
                isOver = true;
                Hide();
                return;
            }

            var aim = target.TransformPoint(swarm.targetOffset);
            float progress = ShareOf(flyToTargetTime);
            effectTra.Position = Vector3.Lerp(startFlyPos, aim, progress);
            if (swarm.isNeedLookTarget) effectTra.LookAt(aim);
            if (progress < 1 && Vector3.Distance(effectTra.Position, aim) >= swarm.bombDis) return;
            isOver = true;
            if (swarm.isNeedTargetBomb) Bomb();
            else Hide();
        }

        private float ShareOf(float time) => time > 0 ? MathF.Min(curTime / time, 1) : 1;

        private GameObject Copy(GameObject template)
        {
            var copy = GameObject.Instantiate(template, swarm.Transform);
            copy.SetActive(false);
            copy.Transform.ResetValue();
            return copy;
        }
    }
}
