/*
 * Builds a jetty whose visible wood is one mesh, while simple boxes handle collisions. Build lays
 * the planks, then the beams and posts on both sides, and gives the root a flat box to walk on.
 * AddRails puts the side walls on a child object, because they need a different layer from the
 * deck. Deck and walls must be kept in step with the wood by hand, as they repeat its dimensions.
 */
using Engine.Graphics;
using Engine.Physics;

namespace Recipes.Buildings;

/// <summary>A jetty: planks on posts over the water, along +z from the shore.</summary>
public sealed class Jetty : Recipe<GameObject>
{
    public float Length = 11;
    public float Width = 2;

    /// <summary>Height of the planks above the origin, in metres.</summary>
    public float Height = 0.28f;

    public int Seed = 1;
    public Color Wood = new(0.62f, 0.51f, 0.39f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var wood = new MeshBuilder { Crease = 20 };
        // Planks are 0.32 wide, which leaves gaps of 0.04. The default Length gives 31 planks, the
        // last centred at 10.8.
        for (float at = 0; at < Length; at += 0.36f)
        {
            wood.Color = dice.Shade(Wood, 0.13f);
            float side = dice.Between(-0.06f, 0.06f);
            wood.Beam(new Vector3((-Width / 2) + side, Height - 0.04f, at), new Vector3((Width / 2) + side, Height - 0.04f + dice.Between(-0.012f, 0.012f), at), 0.32f, 0.07f);
        }

        wood.Color = Wood * 0.7f;
        foreach (float side in (ReadOnlySpan<float>)[-0.8f, 0.8f])
        {
            // The beam's top is at Height - 0.08, just under the planks, whose undersides are at
            // about Height - 0.075.
            wood.Beam(new Vector3(side * Width / 2, Height - 0.16f, 0), new Vector3(side * Width / 2, Height - 0.16f, Length), 0.14f, 0.16f);
            for (float at = 1.2f; at <= Length; at += 3.1f)
            {
                wood.Color = dice.Shade(Wood * 0.78f, 0.1f);
                // At 0.66 of Width, posts stand just outside the deck's edge: 1.056 from the
                // middle for a Width of 2. They reach down to -2.5 and rise above the planks.
                wood.Sweep([new(side * Width * 0.66f, -2.5f, at), new(side * Width * 0.66f, Height + dice.Between(0.35f, 0.6f), at)], [0.12f, 0.1f], sides: 6);
            }
        }

        var jetty = context.CreateObject(nameof(Jetty));
        context.AddMesh(jetty, wood.Occlude(reach: 0.8f, strength: 0.5f, rays: 24, onGround: false).ToMesh(nameof(Jetty)), Surface);
        jetty.Layer = context.FindLayer("Ground");
        var deck = jetty.AddComponent<BoxCollider>();
        // Half the box's thickness is 0.25, so its top lies exactly at Height, and uneven planks
        // don't affect walking.
        deck.Center = new Vector3(0, Height - 0.25f, (Length / 2) - 0.2f);
        deck.Size = new Vector3(Width, 0.5f, Length);
        AddRails(context, jetty);
        return jetty;
    }

    /// <summary>Adds invisible walls along both sides of the jetty. Its end is open, for jumps into the water.</summary>
    private void AddRails(RecipeContext context, GameObject jetty)
    {
        var rails = context.CreateObject("Air walls", jetty);
        rails.Layer = context.FindLayer("AirWall");
        // The walls' inner faces meet the deck's edge and their bottoms its top. Along z they run
        // from 2 to Length, leaving the first two metres open towards the shore; Length must
        // therefore be more than 2.
        var (side, out_, middle) = ((Width / 2) + 0.1f, (Length / 2) + 1, Height + 1.5f);
        foreach (var (center, size) in (ReadOnlySpan<(Vector3, Vector3)>)
        [
            (new(-side, middle, out_), new(0.2f, 3, Length - 2)),
            (new(side, middle, out_), new(0.2f, 3, Length - 2)),
        ])
        {
            var rail = rails.AddComponent<BoxCollider>();
            (rail.Center, rail.Size) = (center, size);
        }
    }
}
