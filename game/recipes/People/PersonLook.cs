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
    public bool Beard;

    /// <summary>A cloak with a hood on the shoulders.</summary>
    public bool Cloak = true;

    public Hat Hat;

    public bool Scarf = true;
    public bool Satchel = true;

    /// <summary>How far down the tunic reaches: 0.7 is above the knee, 0.2 a long skirt.</summary>
    public float Hem = 0.66f;

    public Color Skin = new(0.9f, 0.69f, 0.54f);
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
