namespace Recipes.People;

/// <summary>What tells one person from another: build, clothes and colours.</summary>
[Record]
public sealed class PersonLook
{
    /// <summary>1 for the traveller's 1.75 m.</summary>
    public float Height = 1;

    /// <summary>How broad the body is.</summary>
    public float Build = 1;

    public HairStyle Hair;
    public Beard Beard;

    /// <summary>Below 0 a narrow jaw, above it a broad one.</summary>
    public float Jaw;

    /// <summary>How long the chin is, from -1 to 1.</summary>
    public float Chin;

    /// <summary>How much nose there is, from -1 to 1.</summary>
    public float Nose;

    /// <summary>How thick the brows are.</summary>
    public float Brows = 1;

    /// <summary>Below 0 the brows are kind or worried, above it stern.</summary>
    public float Frown;

    /// <summary>How far up the corners of the mouth go.</summary>
    public float Smile = 1;

    /// <summary>How full the lips are, and how long the lashes.</summary>
    public float Lips, Lashes;

    /// <summary>How far the eyes are open, from -1 to 1.</summary>
    public float Awake;

    /// <summary>What one tells of somebody who can't remember the name.</summary>
    public Trait Trait;

    /// <summary>A cloak with a hood on the shoulders.</summary>
    public bool Cloak = true;

    public Hat Hat;

    public bool Scarf = true;
    public bool Satchel = true;

    /// <summary>How far down the tunic reaches: 0.7 is above the knee, 0.2 a long skirt.</summary>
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

/// <summary>How the hair is worn.</summary>
public enum HairStyle
{
    Short,
    Tied,
    Long,
    None,

    /// <summary>Put up on the head.</summary>
    Bun,
    Curls,

    /// <summary>What is left in old age: nothing above the ears.</summary>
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

/// <summary>A small thing in or on a face.</summary>
public enum Trait
{
    None,

    /// <summary>A stalk between the teeth.</summary>
    Stalk,

    /// <summary>Knitting needles, kept in the hair.</summary>
    Needles,

    /// <summary>A quill behind the ear.</summary>
    Quill,

    /// <summary>Soot, or flour, where one has wiped the face with the back of the hand.</summary>
    Soot,
    Flour,
}

/// <summary>What is worn on the head.</summary>
public enum Hat
{
    None,

    /// <summary>Against the sun.</summary>
    Straw,

    /// <summary>With a feather, for whoever goes far.</summary>
    Felt,
}

/// <summary>What a template has of a person. People who change their clothes have a template for each part, and one for the skeleton.</summary>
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
