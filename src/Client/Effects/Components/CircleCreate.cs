/*
 * Runs on a timer that restarts with each enabling: past the delay it rents copies from a pool,
 * and past the life time, or when disabled, it returns them. The pool is built at the first
 * creation and kept for later ones, while a list tracks the copies that are currently rented.
 */
namespace KX.Game;

/// <summary>Places copies of an object at random positions in a ring, once each time it is enabled.</summary>
public class CircleCreate : Behaviour
{
    public GameObject? obj;

    /// <summary>Seconds from enabling the effect until the copies of <see cref="obj"/> appear.</summary>
    public float delayTime;

    /// <summary>Seconds from enabling the effect until the copies of <see cref="obj"/> disappear.</summary>
    public float lifeTime = 5;
    public int num = 1;
    public float minRadius = 1;
    public float maxRadius = 2;
    public bool randomRatoteX;
    public bool randomRatoteY;
    public bool randomRatoteZ;
    public bool randomScale;
    public float minScale = 1;
    public float maxScale = 2;

    private readonly List<GameObject> shown = [];
    private CopyPool? copies;
    private float time;
    private bool haveCreated;

    /// <summary>
    /// The object serves only as the template, so it is hidden itself.
    /// </summary>
    protected override void OnAdded() => obj.OrNull()?.SetActive(false);

    protected override void OnEnable() => (time, haveCreated) = (0, false);

    protected override void OnFrame()
    {
        time += Time.DeltaTime;
        // The end is tested first: if the life time is not longer than the delay, no copies
        // appear.
        if (time > lifeTime) Clear();
        else if (!haveCreated && time > delayTime) Create();
    }

    protected override void OnDisable() => Clear();

    private void Create()
    {
        // Set before the check for a missing template, so that creation is tried only once per
        // enabling.
        haveCreated = true;
        if (!obj) return;
        copies ??= new CopyPool(obj, Transform);
        for (int i = 0; i < num; i++)
        {
            var copy = copies.Rent();
            var (sin, cos) = MathF.SinCos(SharedRandom.Range(0, MathF.Tau));
            // The ring lies in the local XZ plane: a quarter turn at radius 1.5 gives (1.5, 0, 0).
            copy.Transform.LocalPosition = SharedRandom.Range(minRadius, maxRadius) * new Vector3(sin, 0, cos);
            // One random number serves all three axes, which keeps the proportions uniform.
            copy.Transform.LocalScale = randomScale ? new Vector3(SharedRandom.Range(minScale, maxScale)) : obj.Transform.LocalScale;
            var own = obj.Transform.LocalEulerAngles;
            copy.Transform.LocalEulerAngles = new Vector3(Turn(randomRatoteX, own.X), Turn(randomRatoteY, own.Y), Turn(randomRatoteZ, own.Z));
            copy.SetActive(true);
            shown.Add(copy);
        }
    }

    private void Clear()
    {
        // The pool exists whenever the list has entries, since only the creation fills it.
        // Emptying the list keeps a copy from being returned twice.
        foreach (var copy in shown) copies!.Return(copy);
        shown.Clear();
    }

    private static float Turn(bool isRandom, float own) => isRandom ? SharedRandom.Range(0, 360) : own;
}
