using Engine.Graphics;

namespace Crafts.Movement;

/// <summary>Creates functions for <see cref="Shapes.MeshBuilder.Bind"/>, which return the bone weights for the position of a vertex.</summary>
/// <param name="bones">The bones with the positions of their joints.</param>
public sealed class Skin(IReadOnlyList<(string Name, Vector3 Joint)> bones)
{
    private readonly Dictionary<string, int> numbers = bones.Index().ToDictionary(static bone => bone.Item.Name, static bone => bone.Index);

    public int Find(string bone) => numbers.TryGetValue(bone, out int found) ? found : throw new ArgumentException($"There is no bone {bone}.");

    /// <summary>Returns a function that binds all vertices to one bone.</summary>
    public Func<Vector3, BoneWeight> On(string bone)
    {
        var weight = new BoneWeight(Vector4.UnitX, (ushort)Find(bone));
        return _ => weight;
    }

    /// <summary>Returns a function that binds vertices to a chain of bones, with a smooth transition around each joint.</summary>
    /// <param name="softness">Length of the transition on each side of a joint, in metres.</param>
    public Func<Vector3, BoneWeight> Along(float softness, params (string Bone, Vector3 Joint)[] chain) => place =>
    {
        Span<float> weights = stackalloc float[chain.Length];
        float left = 1;
        for (int i = chain.Length - 1; i > 0; i--)
        {
            var way = Vector3.Normalize(chain[Math.Min(i + 1, chain.Length - 1)].Joint - chain[i - 1].Joint);
            float past = Vector3.Dot(place - chain[i].Joint, way);
            float share = Mathx.SmoothStep(0.5f + (past / (2 * softness)));
            weights[i] = left * share;
            left *= 1 - share;
        }

        weights[0] = left;
        return Strongest(weights, i => Find(chain[i].Bone));
    };

    /// <summary>
    /// Returns a function that binds vertices to a chain of named bones, blended within <paramref name="softness"/> metres of each joint.
    /// </summary>
    public Func<Vector3, BoneWeight> Along(float softness, params string[] limb) => Along(softness, [.. limb.Select(bone => bones[Find(bone)])]);

    /// <summary>Blends two weight functions.</summary>
    /// <param name="share">Returns the weight of the second function at a position, from 0 to 1.</param>
    public static Func<Vector3, BoneWeight> Mix(Func<Vector3, BoneWeight> first, Func<Vector3, BoneWeight> second, Func<Vector3, float> share) => place =>
    {
        var (a, b, t) = (first(place), second(place), Math.Clamp(share(place), 0, 1));
        var sums = new Dictionary<ushort, float>();
        Add(a, 1 - t);
        Add(b, t);
        var all = sums.ToArray();
        float[] weights = [.. all.Select(static entry => entry.Value)];
        return Strongest(weights, i => all[i].Key);

        void Add(BoneWeight some, float share)
        {
            ReadOnlySpan<ushort> bones = [some.Bone0, some.Bone1, some.Bone2, some.Bone3];
            for (int i = 0; i < bones.Length; i++) sums[bones[i]] = sums.GetValueOrDefault(bones[i]) + (some.Weights[i] * share);
        }
    };

    /// <summary>Returns the four largest weights, scaled to a sum of 1.</summary>
    /// <param name="bone">Returns the bone for the index of a weight.</param>
    private static BoneWeight Strongest(Span<float> weights, Func<int, int> bone)
    {
        Span<int> best = [-1, -1, -1, -1];
        for (int place = 0; place < 4; place++)
            for (int i = 0; i < weights.Length; i++)
                if (weights[i] > 0 && !best.Contains(i) && (best[place] < 0 || weights[i] > weights[best[place]])) best[place] = i;

        var found = Vector4.Zero;
        Span<ushort> bones = stackalloc ushort[4];
        for (int place = 0; place < 4; place++)
        {
            if (best[place] < 0) continue;
            found[place] = weights[best[place]];
            bones[place] = (ushort)bone(best[place]);
        }

        return new BoneWeight(found / (found.X + found.Y + found.Z + found.W), bones[0], bones[1], bones[2], bones[3]);
    }
}
