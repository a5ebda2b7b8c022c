using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>The sprite sheet for glowing effects, four by four: red is the bright core, alpha the opacity.</summary>
/// <remarks>The rows are counted from the bottom. With a shared texture, equal meshes with different sprites can be drawn in one batch.</remarks>
public sealed class GlowSheet : Recipe<Texture2D>
{
    private const int Side = 4;

    /// <summary>Size of a cell relative to its sprite. The transparent border keeps the neighbours out of its mipmaps.</summary>
    private const float Margin = 1.08f;

    public int Size = 512;

    private static readonly Noise noise = new(5);

    /// <summary>The sprites as functions, which return the opacity (Light) and the core brightness (Heart) at a position from -1 to 1.</summary>
    private static readonly Func<Vector2, (float Light, float Heart)>[] pictures =
    [
        Flare, Ring, Star, Streak,
        Puff, Shard, Moth, Swallow,
        Rays, Crescent, Mark, Ward,
        Drop, Flame, Square, Band,
    ];

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size, mips: true, isData: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var pixels = new Color32[Size * Size];
        int cell = Size / Side;
        for (int i = 0; i < pixels.Length; i++)
        {
            var (x, y) = (i % Size, i / Size);
            var place = ((new Vector2(x % cell, y % cell) + new Vector2(0.5f)) * (2f / cell) - Vector2.One) * Margin;
            bool isInside = MathF.Max(MathF.Abs(place.X), MathF.Abs(place.Y)) < 1;
            var (light, heart) = isInside ? pictures[(y / cell * Side) + (x / cell)](place) : default;
            pixels[i] = (Color32)new Color(Math.Clamp(heart, 0, 1), 1, 1, Math.Clamp(light, 0, 1));
        }

        texture.SetPixels(pixels);
        return texture;
    }

    /// <summary>Returns a smooth step that falls from 1 to 0 between two distances.</summary>
    private static float Fall(float from, float to, float distance) => Mathx.SmoothStep((to - distance) / (to - from));

    // ---- Lights ----------------------------------------------------------------------------------------------

    private static (float, float) Flare(Vector2 place)
    {
        float away = place.Length(), light = MathF.Max(0, 1 - away);
        return ((light * light * 0.8f) + Fall(0.08f, 0.34f, away), Fall(0.05f, 0.4f, away));
    }

    private static (float, float) Ring(Vector2 place)
    {
        float away = place.Length();
        float line = away < 0.86f ? MathF.Pow(away / 0.86f, 7) : Fall(0.86f, 0.98f, away);
        return (line, MathF.Pow(line, 4));
    }

    private static (float, float) Star(Vector2 place)
    {
        float x = MathF.Abs(place.X), y = MathF.Abs(place.Y);
        float light = MathF.Max(0, 1 - (MathF.Pow(x, 0.5f) + MathF.Pow(y, 0.5f)) * 0.98f) * 2.6f + Fall(0.02f, 0.3f, place.Length()) * 0.7f;
        return (light * Fall(0.7f, 1, place.Length()), Fall(0.02f, 0.35f, place.Length()) + (light * 0.3f));
    }

    /// <summary>Returns the opacity and the core brightness of a thin, long streak with its head at the top.</summary>
    private static (float, float) Streak(Vector2 place)
    {
        float along = (place.Y + 1) / 2, width = 0.09f + (0.34f * along * along * along);
        float light = MathF.Max(0, 1 - (MathF.Abs(place.X) / width)) * MathF.Pow(along, 1.6f) * Fall(0.82f, 0.98f, place.Y);
        return (light * 1.4f, light * light * along * 1.5f);
    }

    // ---- Things ----------------------------------------------------------------------------------------------

    private static (float, float) Puff(Vector2 place)
    {
        float edge = 0.66f + (0.3f * noise.Fractal(new Vector3(place * 2.4f, 0.5f), 3));
        float light = Mathx.SmoothStep((edge - place.Length()) * 2.6f);
        return (light, Mathx.SmoothStep((edge - 0.42f - place.Length()) * 2.2f));
    }

    /// <summary>Returns the opacity and the core brightness of a splinter with two faces, one of them bright.</summary>
    private static (float, float) Shard(Vector2 place)
    {
        float width = place.Y > -0.25f ? 0.34f * (0.95f - place.Y) / 1.2f : 0.34f * (place.Y + 0.95f) / 0.7f;
        float light = Math.Clamp((width - MathF.Abs(place.X)) * 26, 0, 1);
        return (light * (place.X > 0.06f * place.Y ? 1 : 0.62f), place.X > 0.06f * place.Y ? 0.75f : 0.1f);
    }

    /// <summary>Returns the opacity and the core brightness of a moth with two pairs of wings, seen from above.</summary>
    private static (float, float) Moth(Vector2 place)
    {
        float x = MathF.Abs(place.X);
        float upper = Leaf(new Vector2(x, place.Y), new Vector2(0.04f, -0.05f), new Vector2(0.9f, 0.66f), 0.36f);
        float lower = Leaf(new Vector2(x, place.Y), new Vector2(0.04f, 0), new Vector2(0.58f, -0.72f), 0.3f);
        float body = Math.Clamp((0.07f - x) * 40, 0, 1) * Fall(0.42f, 0.52f, MathF.Abs(place.Y + 0.05f));
        float eye = Fall(0.05f, 0.13f, Vector2.Distance(new Vector2(x, place.Y), new Vector2(0.55f, 0.36f)));
        float light = MathF.Max(MathF.Max(upper, lower), body);
        return (light * (0.75f + (0.25f * (1 - x))), MathF.Max(body, MathF.Max(eye, Fall(0.1f, 0.75f, place.Length()) * 0.7f)) * light);
    }

    /// <summary>Returns the opacity and the core brightness of a swallow with a forked tail that flies towards the top.</summary>
    private static (float, float) Swallow(Vector2 place)
    {
        float x = MathF.Abs(place.X);
        float wing = Math.Clamp((0.3f * (1 - x) - MathF.Abs(place.Y - 0.3f + (0.95f * x * x))) * 16, 0, 1);
        float body = Math.Clamp((0.12f * (1 - (place.Y * place.Y)) - x) * 26, 0, 1);
        float tail = place.Y < -0.15f ? Math.Clamp((0.07f - MathF.Abs(x - (0.32f * (-place.Y - 0.15f)))) * 24, 0, 1) * Fall(0.7f, 0.95f, -place.Y) : 0;
        float light = MathF.Max(wing, MathF.Max(body, tail));
        return (light, light * Fall(0, 0.7f, place.Length()));
    }

    private static (float, float) Drop(Vector2 place)
    {
        float width = place.Y < -0.2f ? MathF.Sqrt(MathF.Max(0, 0.2f - ((place.Y + 0.2f) * (place.Y + 0.2f)))) : 0.447f * MathF.Pow(Math.Clamp((0.95f - place.Y) / 1.15f, 0, 1), 1.5f);
        float light = Math.Clamp((width - MathF.Abs(place.X)) * 12, 0, 1);
        return (light * 0.85f, light * Fall(0.05f, 0.45f, Vector2.Distance(place, new Vector2(-0.08f, -0.25f))));
    }

    /// <summary>Returns the opacity and the core brightness of a flame that licks upwards, ragged at its edges.</summary>
    private static (float, float) Flame(Vector2 place)
    {
        float up = (place.Y + 1) / 2;
        float sway = 0.24f * noise.Fractal(new Vector3(place.X * 1.3f, place.Y * 1.8f, 2), 3) * up;
        float width = 0.62f * MathF.Pow(Math.Clamp(1 - up, 0, 1), 0.72f) * Mathx.SmoothStep(up * 5);
        float light = Mathx.SmoothStep((width - MathF.Abs(place.X + sway)) * 4.5f);
        return (light, Mathx.SmoothStep((width - 0.2f - MathF.Abs(place.X + sway)) * 4.5f) * (1 - up));
    }

    /// <summary>Returns the coverage, from 0 to 1, of a pointed oval between two positions.</summary>
    /// <param name="place">The position whose coverage is returned.</param>
    private static float Leaf(Vector2 place, Vector2 from, Vector2 to, float width)
    {
        var way = to - from;
        float along = Vector2.Dot(place - from, way) / way.LengthSquared();
        if (along is <= 0 or >= 1) return 0;
        float aside = MathF.Abs((place.X - from.X) * way.Y - (place.Y - from.Y) * way.X) / way.Length();
        return Math.Clamp((width * MathF.Pow(along, 0.6f) * MathF.Sqrt(1 - along) * 1.5f - aside) * 16, 0, 1);
    }

    // ---- What lies flat, or sweeps ---------------------------------------------------------------------------

    private static (float, float) Rays(Vector2 place)
    {
        float away = place.Length(), angle = MathF.Atan2(place.Y, place.X);
        float reach = 0.55f + (0.4f * MathF.Abs(noise.At(new Vector3(MathF.Cos(angle) * 5, MathF.Sin(angle) * 5, 1))));
        float ray = MathF.Pow(MathF.Abs(MathF.Cos(angle * 7 + (1.7f * noise.At(new Vector3(MathF.Cos(angle) * 2, MathF.Sin(angle) * 2, 3))))), 6);
        float light = (ray * Fall(0.1f, reach, away)) + Fall(0.02f, 0.45f, away);
        return (light, Fall(0.02f, 0.5f, away));
    }

    /// <summary>Returns the opacity and the core brightness of the arc of a swinging weapon, thickest in its middle.</summary>
    private static (float, float) Crescent(Vector2 place)
    {
        float away = place.Length(), angle = MathF.Abs(MathF.Atan2(place.X, place.Y)) / MathF.PI;
        float thick = 0.4f * MathF.Pow(Math.Clamp(1 - (angle * 1.35f), 0, 1), 0.8f);
        float light = away > 0.92f ? Fall(0.92f, 0.99f, away) : Math.Clamp((away - 0.92f + thick) / MathF.Max(thick, 0.001f), 0, 1);
        light = thick > 0.005f ? light * light * Mathx.SmoothStep(thick * 9) : 0;
        return (light, MathF.Pow(light, 3));
    }

    /// <summary>Returns the opacity and the core brightness of a ground marker for an area attack: a clear edge with a little light inside.</summary>
    private static (float, float) Mark(Vector2 place) => Area(place.Length());

    private static (float, float) Square(Vector2 place) => Area(MathF.Max(MathF.Abs(place.X), MathF.Abs(place.Y)));

    private static (float, float) Area(float away) => (Edge(away) + (0.16f * (0.4f + away) * Fall(0.93f, 0.97f, away)), Edge(away));

    private static float Edge(float away) => Fall(0.012f, 0.05f, MathF.Abs(away - 0.92f));

    /// <summary>Returns the opacity and the core brightness of a magic circle: two rings with petals between them.</summary>
    private static (float, float) Ward(Vector2 place)
    {
        float away = place.Length(), angle = MathF.Atan2(place.Y, place.X);
        float rings = Edge(away) + Fall(0.01f, 0.035f, MathF.Abs(away - 0.56f));
        float petal = Fall(0.015f, 0.05f, MathF.Abs(away - 0.74f - (0.14f * MathF.Cos(angle * 8))));
        return ((rings + (0.8f * petal) + (0.1f * Fall(0.9f, 0.95f, away))) * 0.95f, rings * 0.6f);
    }

    /// <summary>Returns the opacity and the core brightness of a ribbon: constant along x, soft along y.</summary>
    private static (float, float) Band(Vector2 place)
    {
        float across = MathF.Abs(place.Y);
        return (MathF.Pow(MathF.Max(0, 1 - across), 1.4f), Fall(0.05f, 0.5f, across));
    }
}
