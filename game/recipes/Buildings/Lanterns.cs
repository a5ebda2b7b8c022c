using System.Text.Json;
using Engine.Graphics;
using Engine.Platform;

namespace Recipes.Buildings;

/// <summary>The unlit lanterns of the valley, at the positions from a configuration file. An object's name is the lantern's id.</summary>
public sealed class Lanterns : Recipe<GameObject>
{
    /// <summary>The paths of the landscape's plan (Plan), a <see cref="LandPlan"/>, and of the configuration with the lanterns (Evening).</summary>
    public string Plan = "", Evening = "";

    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var lantern = new Lantern { Surface = Surface, IsLit = false };
        var lanterns = context.CreateObject(nameof(Lanterns));
        using var evening = JsonDocument.Parse(context.ReadText(Evening), RelaxedJson.Form);
        foreach (var one in evening.RootElement.GetProperty("lanterns").EnumerateArray())
        {
            var place = new Vector2(one.GetProperty("at")[0].GetSingle(), one.GetProperty("at")[1].GetSingle());
            lantern.Build(context, context.CreateObject($"{one.GetProperty("id")}", lanterns, new Vector3(place.X, ground.HeightAt(place), place.Y), one.GetProperty("yaw").GetSingle()));
        }

        return lanterns;
    }
}
