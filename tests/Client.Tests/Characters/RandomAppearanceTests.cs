/*
 * Stresses characters with random script calls and checks that neither stray renderers nor
 * outdated looks remain. Each test loads a Lua script whose functions make the changes, and runs
 * frames between the calls so that loads and callbacks overlap with them. The number of renderers
 * taken beforehand is the measure for leaks. The second test also compares the changed player with
 * a plain one.
 */
using Engine.Rendering;
using KX;
using KX.Entites;

namespace Client.Tests.Characters;

/// <summary>Characters whose models, equipment and effects change at random.</summary>
public sealed class RandomAppearanceTests(PackedGame packed) : CharacterTest(packed)
{
    [Fact]
    public void Random_model_changes_leave_no_renderers_after_the_characters_are_removed()
    {
        int before = RenderWorld.Count;
        Run("random_model_changes");
        for (int i = 0; i < 3000; i++)
        {
            Ask("change()");
            // Three changes share each frame, so many requests are replaced before they can
            // finish.
            if (i % 3 == 0) GameLoop.RunFrame(0.02);
        }

        Ask("actor.clear()");
        // These frames add up to 4 seconds, in which pending loads and delayed removals can end.
        for (int i = 0; i < 200; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(before, RenderWorld.Count);
    }

    [Fact]
    public void An_entity_has_its_last_requested_appearance_after_random_calls_some_made_in_callbacks()
    {
        Run("random_requests");
        int before = RenderWorld.Count;
        var exceptions = new List<string>();
        Log.Written += Hear;
        for (int seed = 1; seed <= 100; seed++)
        {
            Ask($"start({seed})");
            for (int i = 0; i < 40; i++)
            {
                Ask("call()");
                // Runs 0 to 3 frames: seed 3 and call 2 give 6 % 4 = 2. For seeds divisible by 4,
                // all 40 calls happen without a frame between them.
                for (int frames = i * seed % 4; frames > 0; frames--) GameLoop.RunFrame(0.02);
            }

            Assert.Equal((seed, ""), (seed, Ask("return finish()")));
            var (changed, plain) = ((EntityPlayer)Ask("return actor.all[17].entity")!, (EntityPlayer)Ask("return actor.all[18].entity")!);
            Assert.True(TemporaryGame.RunUntil(() => changed.modelView!.IsAllTaskFinished() && plain.modelView!.IsAllTaskFinished()));
            Assert.Equal((seed, true), (seed, Ask("return hasBody and hasChanged")));
            // Tints and highlights end.
            for (int i = 0; i < 12; i++) GameLoop.RunFrame(0.02);
            // Actor 17 went through the random calls, and 18 is the reference. The seed is part of
            // both texts so that a failure shows it.
            Assert.Equal($"seed {seed}\n{Describe(plain)}", $"seed {seed}\n{Describe(changed)}");
            Ask("actor.clear()");
            for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.02);
            Assert.Equal((seed, before), (seed, RenderWorld.Count));
        }

        Log.Written -= Hear;
        Assert.Empty(exceptions);

        void Hear(LogEntry entry)
        {
            // Logged exceptions are collected here and checked after the last seed, since they
            // need not reach the test as thrown ones.
            if (entry.Level == LogLevel.Exception) exceptions.Add(entry.Message);
        }

        // One line for each visible mesh, with the shaders of its materials.
        static string Describe(EntityPlayer player)
        {
            var renderers = new List<Renderer>();
            player.modelView!.GetComponentsInChildren(renderers);
            // Shaders and lines are both sorted, so the order in which parts were attached makes
            // no difference.
            return string.Join('\n', renderers.Where(static renderer => renderer.Enabled).Select(static renderer =>
                $"{renderer.GameObject.Name} on {renderer.Transform.Parent!.Name}: {string.Join(", ", renderer.SharedMaterials.Select(static material => material!.Shader.Name).Order())}").Order());
        }
    }

    /// <summary>Runs a script from the folder of these tests, which defines the functions that they call.</summary>
    private static void Run(string script) => Ask(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Characters", $"{script}.lua")));
}
