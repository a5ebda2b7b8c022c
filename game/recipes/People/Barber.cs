/*
 * Assembles a head in one builder: Cut adds the face, eyes, hair, hat and trait, ties them to the
 * head bone, and last adds a tail of hair with bone weights of its own. The hair and some of the
 * traits take their places from the same face shape, so they fit it. Hats are modelled around the
 * origin and then set on the head, while the rest uses the coordinates of the whole figure.
 */
namespace Recipes.People;

/// <summary>Builds heads: face, hair, beards and hats.</summary>
/// <param name="hasEyes">False for heads with separate eye objects, which can look around.</param>
internal sealed class Barber(PersonLook look, Skin skin, bool hasEyes)
{
    private readonly Head shape = new(look, Hair.Covered(look));

    public MeshBuilder Cut()
    {
        var head = new MeshBuilder();
        shape.AddTo(head);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            if (hasEyes) head.Add(Eyeball.Draw(look.EyeColor), Head.Eye * new Vector3(side, 1, 1));
        new Hair(look, shape).AddTo(head);
        if (look.Hat != Hat.None)
        {
            // Scales and tilts the hat about its own origin before lifting it to 1.686. If the
            // lift came first, it would be scaled and tilted too, and the hat would miss the head.
            var seat = Matrix4x4.CreateScale(1.09f) * Matrix4x4.CreateFromQuaternion(Mathx.Euler(-9, 0, 3)) * Matrix4x4.CreateTranslation(0, 1.686f, -0.006f);
            head.Add(look.Hat == Hat.Straw ? PlaitHat() : FeltHat(), seat);
        }

        AddTrait(head);
        // Comes before AddTail: what is here so far follows the head alone, while the tail brings
        // weights for the bones it swings on.
        head.Bind(skin.On(Skeleton.Head));
        if (look.Hair is HairStyle.Tied or HairStyle.Long) AddTail(head);
        return head;
    }

    private void AddTrait(MeshBuilder head)
    {
        head.Crease = 30;
        switch (look.Trait)
        {
            case Trait.Stalk:
                head.Color = new Color(0.86f, 0.74f, 0.4f);
                // The stalk's points are offsets from this one, so it stays at the mouth of a
                // different face. The second sweep starts just before the end of the first, which
                // leaves no gap.
                var lips = shape.On(-0.016f, 1.537f);
                head.Sweep([lips, lips + new Vector3(-0.03f, -0.006f, 0.05f), lips + new Vector3(-0.055f, -0.02f, 0.085f)], [0.002f, 0.002f, 0.0015f], 3);
                head.Sweep([lips + new Vector3(-0.052f, -0.018f, 0.08f), lips + new Vector3(-0.065f, -0.028f, 0.096f), lips + new Vector3(-0.082f, -0.048f, 0.112f)], [0.002f, 0.006f, 0], 4);
                break;
            case Trait.Needles:
                head.Color = new Color(0.9f, 0.84f, 0.7f);
                foreach (float side in (ReadOnlySpan<float>)[-1, 1])
                    head.Sweep([new(0.095f * side, 1.85f, -0.045f), new(-0.08f * side, 1.74f, -0.06f)], [0.0035f, 0.001f], 4).Sphere(new Vector3(0.095f * side, 1.85f, -0.045f), 0.008f, 0);
                break;
            case Trait.Quill:
                head.Color = new Color(0.93f, 0.9f, 0.84f);
                head.Sweep([new(0.106f, 1.63f, 0.05f), new(0.114f, 1.648f, -0.03f), new(0.128f, 1.69f, -0.1f), new(0.136f, 1.73f, -0.17f)], [0.0015f, 0.003f, 0.016f, 0], 4);
                break;
            case Trait.Soot or Trait.Flour:
                head.Color = look.Trait == Trait.Soot ? look.Skin * 0.45f : new Color(0.95f, 0.92f, 0.86f);
                head.Quad(shape.At(2.9f, 8.7f, 0.0035f), shape.At(3.5f, 8.1f, 0.0035f), shape.At(2.9f, 7.6f, 0.0035f), shape.At(2.2f, 8f, 0.0035f));
                break;
        }
    }

    /// <summary>
    /// Plait adds 12 because the angle runs from -6 to 6 sectors and the cast rounds towards zero:
    /// without it, -0.5 and 0.5 would both fall into sector 0. With it they give 11 and 12, one
    /// bright and one dark.
    /// </summary>
    private MeshBuilder PlaitHat()
    {
        // Returns the brightness of a straw hat's weave at a position. It alternates between 12 sectors around the hat.
        static float Plait(Vector3 place) => ((int)((MathF.Atan2(place.Z, place.X) * 12 / MathF.Tau) + 12) & 1) == 0 ? 0.94f : 1.04f;
        return new MeshBuilder { Color = new Color(0.87f, 0.72f, 0.42f), Crease = 25 }
            .Revolve(
                [new(0.05f, 0.01f), new(0.1f, 0), new(0.235f, -0.022f), new(0.24f, -0.014f), new(0.118f, 0.014f), new(0.113f, 0.042f), new(0.1f, 0.075f), new(0.06f, 0.1f), new(0, 0.105f)],
                sides: 12)
            .PaintFaces((place, _, color) => place.Y is > 0.016f and < 0.04f ? look.ScarfColor : color * Plait(place));
    }

    /// <summary>Builds a felt hat: a pointed crown that has slumped, a brim turned up at the sides, and a feather.</summary>
    private MeshBuilder FeltHat()
    {
        // Painting comes before Deform, because the band is found by its height on the straight
        // hat. Deform then lifts the brim beyond 0.11 from the middle, by 0.0595 at 0.195, and
        // pushes the crown back, by 0.0384 at its tip.
        var hat = new MeshBuilder { Color = look.CloakColor * 0.8f, Crease = 30 }
            .Revolve([new(0.05f, 0.01f), new(0.1f, 0), new(0.19f, -0.012f), new(0.195f, -0.002f), new(0.116f, 0.016f), new(0.108f, 0.05f), new(0.088f, 0.1f), new(0.045f, 0.17f), new(0, 0.2f)], sides: 12)
            .PaintFaces((place, _, color) => place.Y is > 0.018f and < 0.046f ? look.Leather : color)
            .Deform(static place => place + new Vector3(0, MathF.Max(0, MathF.Abs(place.X) - 0.11f) * 0.7f, -1.6f * MathF.Max(0, place.Y - 0.08f) * place.Y));
        hat.Color = look.Trim;
        return hat.Sweep([new(0.1f, 0.03f, 0.03f), new(0.125f, 0.11f, -0.02f), new(0.12f, 0.19f, -0.1f), new(0.1f, 0.23f, -0.2f)], [0.004f, 0.016f, 0.02f, 0.002f], sides: 4);
    }

    /// <summary>Adds the hair behind the head: a ponytail or long hair, on bones that are simulated.</summary>
    private void AddTail(MeshBuilder head)
    {
        bool isLong = look.Hair == HairStyle.Long;
        var start = isLong ? new Vector3(0, 1.64f, -0.09f) : new Vector3(0, 1.665f, -0.1f);
        var tail = new MeshBuilder { Color = look.HairColor, Crease = 30 };
        if (isLong)
        {
            // Long hair is a round tube pressed flat: Deform keeps 42 per cent of the depth
            // measured from start and moves it back by 0.02, so a Z of -0.125 becomes about
            // -0.1247.
            tail.Tube(8, Ring.At(start, 0.085f), new(0, 1.56f, -0.115f, 0.1f), new(0, 1.44f, -0.125f, 0.08f), new(0, 1.32f, -0.125f, 0))
                .Deform(place => place with { Z = start.Z - 0.02f + ((place.Z - start.Z) * 0.42f) });
        }
        else
        {
            tail.Tube(7, Ring.At(start, 0.024f), new(0, 1.675f, -0.15f, 0.034f), new(0, 1.6f, -0.185f, 0.042f), new(0, 1.5f, -0.185f, 0.032f), new(0, 1.41f, -0.165f, 0));
            tail.Color = look.ScarfColor;
            tail.Tube(7, new(0, 1.667f, -0.118f, 0.032f), new(0, 1.672f, -0.14f, 0.032f));
        }

        // The root follows the head, so the hair stays attached while its lower parts follow the
        // two hair bones. The joints are offsets from start, so they move with the style.
        head.Add(tail.Bind(skin.Along(
            0.05f, (Skeleton.Head, start), (Person.HairTop, start + new Vector3(0, -0.03f, -0.05f)), (Person.HairEnd, start + new Vector3(0, -0.14f, -0.07f)))));
    }
}
