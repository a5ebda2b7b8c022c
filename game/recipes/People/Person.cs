using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.People;

/// <summary>A human character: 20 bones, further ones for cloak and hair, and attachment points for weapons, effects and name plates.</summary>
public sealed class Person : Recipe<GameObject>
{
    public const string HairTop = "Hair", HairEnd = "Hair tip", CloakRoot = "Cloak";

    /// <summary>The number of triangles of the middle level of detail, for shadows and for characters lower than about a fifth of the image.</summary>
    private const int FarTriangles = 700;

    /// <summary>The number of triangles of the lowest level of detail, for characters lower than about a tenth of the image.</summary>
    private const int TinyTriangles = 360;

    /// <summary>The parameter "colorDistance" of <see cref="Simplifier.AddLods"/>. With a higher one, curls of hair would get gaps.</summary>
    private const float ColorDistance = 0.06f;

    /// <summary>Contains the character in every pose. Also the bounds of each body part, so that all parts change their level of detail together.</summary>
    private static readonly Bounds bounds = Bounds.FromCenter(default, new Vector3(2.2f, 2.6f, 2.2f));

    private static readonly (string Name, string Bone, Vector3 Place)[] points =
    [
        ("HP_head1", Skeleton.Head, new(0, 1.82f, 0)),
        ("HP_camera_target", Skeleton.Root, new(0, 1.45f, 0)),
        ("HP_team_info", Skeleton.Root, new(0, 1.95f, 0)),
        ("HP_reborn", Skeleton.Root, new(0, 0, 0)),
        ("HP_head_hit", Skeleton.Head, new(0, 1.6f, 0.1f)),
        ("HP_body_hit", Skeleton.Chest, new(0, 1.25f, 0.12f)),
        ("HP_back", Skeleton.Chest, new(0, 1.28f, -0.17f)),
        ("HP_hang_back", Skeleton.Chest, new(0, 1.28f, -0.17f)),
        ("HP_hang_shirt", Skeleton.Chest, new(0, 1.28f, -0.115f)),
        ("HP_hang_saddle", Skeleton.Pelvis, new(-0.2f, 0.92f, 0)),
        ("HP_left_hand", Skeleton.Of(true, Skeleton.Hand), new(-0.56f, 0.91f, 0.01f)),
        ("HP_right_hand", Skeleton.Of(false, Skeleton.Hand), new(0.56f, 0.91f, 0.01f)),
    ];

    /// <summary>Capsules between two bones, with which cloak and hair collide.</summary>
    private static readonly (string From, string To, float Radius)[] bodies =
    [
        (Skeleton.Pelvis, Skeleton.Chest, 0.13f),
        (Skeleton.Of(true, Skeleton.Thigh), Skeleton.Of(true, Skeleton.Calf), 0.1f),
        (Skeleton.Of(false, Skeleton.Thigh), Skeleton.Of(false, Skeleton.Calf), 0.1f),
        (Skeleton.Of(true, Skeleton.Calf), Skeleton.Of(true, Skeleton.Foot), 0.08f),
        (Skeleton.Of(false, Skeleton.Calf), Skeleton.Of(false, Skeleton.Foot), 0.08f),
    ];

    public PersonLook Look = new();

    public BodyParts Parts = BodyParts.All;

    /// <summary>The material of the mesh, which shows its vertex colours.</summary>
    public Material? Surface;

    /// <summary>Returns the name of a bone in one of the cloak's three chains.</summary>
    /// <param name="chain">0 is left, 1 in the middle, 2 right.</param>
    /// <param name="link">The index in the chain, from the shoulder down.</param>
    internal static string CloakBone(int chain, int link) => $"Cloak {"LMR"[chain]}{link + 1}";

    internal static Vector3 CloakJoint(int chain, int link) =>
        new((chain - 1) * Mathx.Lerp(0.14f, 0.2f, link / 2f), Mathx.Lerp(1.27f, 0.72f, link / 2f), (chain == 1 ? -0.15f : -0.08f) - (0.045f * link));

    /// <summary>Whether to create bones for a cloak: always if the person is built in parts, otherwise only with a cloak.</summary>
    private bool HasCloakBones => Look.Cloak || Parts != BodyParts.All;

    private bool HasTailBones => HasTail || Parts != BodyParts.All;

    private bool HasTail => Look.Hair is HairStyle.Tied or HairStyle.Long;

    protected override GameObject Build(RecipeContext context)
    {
        var person = context.CreateObject(nameof(Person));

        // The bind poses of a part need the bones, which are not stored with it.
        var frame = Parts.HasFlag(BodyParts.Skeleton) ? person : context.CreateObject(nameof(Skeleton));
        var bones = new List<GameObject>();
        var joints = new List<(string Name, Vector3 Joint)>();
        foreach (var bone in Skeleton.Bones) AddBone(bone.Name, bone.Parent < 0 ? frame : bones[bone.Parent], bone.Place);
        if (HasCloakBones) AddCloakBones();
        if (HasTailBones)
        {
            AddBone(HairTop, Bone(Skeleton.Head), new(0, 1.63f, -0.14f));
            AddBone(HairEnd, Bone(HairTop), new(0, 1.52f, -0.17f));
        }

        if (Parts != BodyParts.Skeleton) AddBody();
        if (!Parts.HasFlag(BodyParts.Skeleton)) return CutOff();

        foreach (var (name, bone, place) in points) AddPoint(name, Bone(bone), place);

        // The attachment point of the saddle, independent of the pose.
        AddPoint("HP_mount_sit", person, new(0, 0.84f, 0));
        AddSprings();
        person.Transform.LocalScale = new Vector3(Look.Height);
        return person;

        // Returns a body part without a skeleton, to be bound to that of any character. It stores the names of the bones that it needs.
        GameObject CutOff()
        {
            var body = person.GetComponentInChildren<SkinnedMeshRenderer>()!;
            context.AddComponent(body.GameObject, "PartBones", ("Names", bones.Select(static bone => bone.Name).ToArray()), ("Root", Skeleton.Root));
            (body.Bones, body.RootBone) = ([], null);
            if (Parts.HasFlag(BodyParts.Trunk) && Look.Cloak) SwingCloak(context.CreateObject(CloakRoot, person));
            if (Parts.HasFlag(BodyParts.Head) && HasTail) SwingHair(context.CreateObject(HairTop, person));
            return person;
        }

        void AddBody()
        {
            var skin = new Skin(joints);
            var builder = new Tailor(Look, skin).Sew(Parts);
            if (Parts.HasFlag(BodyParts.Head)) builder.Add(new Barber(Look, skin, hasEyes: Parts == BodyParts.All).Cut());
            if (Parts.HasFlag(BodyParts.Trunk)) builder.Add(new Cloakmaker(Look, skin).Sew());
            var mesh = builder.Occlude(reach: 0.5f, strength: 0.55f, onGround: false).ToMesh(nameof(Person));
            int share = Parts == BodyParts.All ? 1 : 5;
            Simplifier.AddLods(mesh, FarTriangles / share, TinyTriangles / share, bounds.Extents.Length(), ColorDistance);
            if (Parts == BodyParts.Head) Face.PrepareForEditor(mesh);
            var body = context.AddSkin(context.CreateObject("Body", person), mesh, [.. bones]);
            context.AddComponent(body.GameObject, "MeshRenderInfo");
            body.SharedMaterial = Surface;
            body.RootBone = Bone(Skeleton.Root).Transform;
            body.OwnBounds = bounds;
        }

        GameObject Bone(string name) => bones.Find(bone => bone.Name == name)!;

        void AddBone(string name, GameObject parent, Vector3 place)
        {
            joints.Add((name, place));
            bones.Add(AddPoint(name, parent, place));
        }

        GameObject AddPoint(string name, GameObject parent, Vector3 place) => context.CreateObject(name, parent, place - parent.Transform.Position);

        // Adds the simulation of cloak and hair, and the parts of the body with which they collide.
        void AddSprings()
        {
            foreach (var (from, to, radius) in bodies)
                context.AddComponent(Bone(from), "SpringBody", ("End", Bone(to).Transform), ("Radius", radius));
            if (Parts == BodyParts.Skeleton) return;
            if (Look.Cloak) SwingCloak(Bone(CloakRoot));
            if (HasTail) SwingHair(Bone(HairTop));
        }

        void SwingCloak(GameObject bone) =>
            context.AddComponent(bone, "SpringBoneEx", ("Root", bone.Transform), ("Damping", 0.16f), ("Elasticity", 0.035f), ("Stiffness", 0.25f),
                ("Inertia", 0.62f), ("Radius", 0.03f), ("EndLength", 1f), ("Gravity", new Vector3(0, -0.0012f, 0)));

        void SwingHair(GameObject bone) =>
            context.AddComponent(bone, "SpringBoneEx", ("Root", bone.Transform), ("Damping", 0.12f), ("Elasticity", 0.06f), ("Stiffness", 0.4f),
                ("Inertia", 0.3f), ("EndLength", 1f));

        void AddCloakBones()
        {
            AddBone(CloakRoot, Bone(Skeleton.Chest), new(0, 1.38f, -0.12f));
            for (int chain = 0; chain < 3; chain++)
                for (int link = 0; link < 3; link++)
                    AddBone(CloakBone(chain, link), Bone(link == 0 ? CloakRoot : CloakBone(chain, link - 1)), CloakJoint(chain, link));
        }
    }
}
