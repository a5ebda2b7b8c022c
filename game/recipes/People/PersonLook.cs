namespace Recipes.People;

/// <summary>The appearance of a person: build, clothes and colours.</summary>
[Record]
public sealed class PersonLook
{
    /// <summary>The height relative to 1.75 m.</summary>
    public float Height = 1;

    /// <summary>Factor of the trunk's width and depth.</summary>
    public float Build = 1;

    public HairStyle Hair;
    public Beard Beard;

    /// <summary>Width of the jaw: negative for narrow, 0 for average, positive for broad.</summary>
    public float Jaw;

    /// <summary>Length of the chin: -1 for short, 0 for average, 1 for long.</summary>
    public float Chin;

    /// <summary>Size of the nose: -1 for small, 0 for average, 1 for large. A larger nose is also redder.</summary>
    public float Nose;

    /// <summary>Factor of the brows' thickness.</summary>
    public float Brows = 1;

    /// <summary>Tilt of the brows: negative for kind or worried, positive for stern.</summary>
    public float Frown;

    /// <summary>Upward curve of the mouth: 0 for none, 1 for a light smile, negative for a sad mouth.</summary>
    public float Smile = 1;

    /// <summary>Additional fullness and redness of the lips, and additional length of the lashes, from 0 to 1.</summary>
    public float Lips, Lashes;

    /// <summary>How far the upper lids are raised: -1 for sleepy, 0 for average, 1 for wide awake.</summary>
    public float Awake;

    /// <summary>A distinguishing detail of the head, such as a quill behind the ear.</summary>
    public Trait Trait;

    /// <summary>Whether the person wears a cloak with a hood.</summary>
    public bool Cloak = true;

    public Hat Hat;

    public bool Scarf = true;
    public bool Satchel = true;

    /// <summary>Height of the tunic's hem above the ground, in metres: 0.7 is above the knee, 0.2 a long skirt.</summary>
    public float Hem = 0.66f;

    public Color Skin = new(0.9f, 0.69f, 0.54f);
    public Color EyeColor = new(0.36f, 0.24f, 0.16f);
    public Color HairColor = new(0.42f, 0.25f, 0.16f);
    public Color CloakColor = new(0.2f, 0.41f, 0.47f);
    public Color Trim = new(0.85f, 0.62f, 0.28f);
    public Color Shirt = new(0.92f, 0.88f, 0.78f);
    public Color Tunic = new(0.68f, 0.58f, 0.45f);
    public Color Trousers = new(0.36f, 0.34f, 0.36f);
    public Color Leather = new(0.42f, 0.27f, 0.19f);
    public Color ScarfColor = new(0.8f, 0.36f, 0.24f);
}

public enum HairStyle
{
    Short,
    Tied,
    Long,
    None,

    /// <summary>Pinned up in a bun.</summary>
    Bun,
    Curls,

    /// <summary>Bald on top, with hair around the back and the sides.</summary>
    Wreath,
}

public enum Beard
{
    None,
    Full,

    /// <summary>Down to the chest.</summary>
    Long,
    Moustache,
}

/// <summary>Something that distinguishes a person's head, such as a straw between the lips.</summary>
public enum Trait
{
    None,

    /// <summary>A straw between the lips.</summary>
    Stalk,

    /// <summary>Knitting needles, kept in the hair.</summary>
    Needles,

    /// <summary>A quill behind the ear.</summary>
    Quill,

    /// <summary>A smudge of soot on a cheek; <see cref="Flour"/> is a white one.</summary>
    Soot,
    Flour,
}

public enum Hat
{
    None,

    Straw,

    /// <summary>A felt hat with a feather.</summary>
    Felt,
}

/// <summary>
/// The parts of a person that a template contains. Characters with changeable equipment
/// have a template for each part, and one for the skeleton.
/// </summary>
[Flags]
public enum BodyParts
{
    Skeleton = 1,
    Trunk = 2,
    Head = 4,
    Arms = 8,
    Legs = 16,
    Feet = 32,
    All = 63,
}
