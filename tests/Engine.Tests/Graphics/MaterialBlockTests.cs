/*
 * Switches the values of a MaterialBlock on and off in random order and compares them with a plain
 * array after each step, then checks that the block stops allocating once warmed up.
 */
using Engine.Graphics;

namespace Engine.Tests.Graphics;

public sealed class MaterialBlockTests
{
    [Fact]
    public void Removing_a_value_keeps_the_others_and_lets_new_values_reuse_its_memory()
    {
        PropertyId[] ids = ["_First", "_Second", "_Third", "_Fourth"];
        var expected = new float[ids.Length];
        var block = new MaterialBlock();
        var random = new Random(4);
        long before = 0;
        for (int round = 1; round <= 20_000; round++)
        {
            // The first 999 rounds may allocate while the block grows; from here on, no round may.
            if (round == 1000) before = GC.GetAllocatedBytesForCurrentThread();
            int index = random.Next(ids.Length);
            expected[index] = expected[index] > 0 ? 0 : round;
            if (expected[index] > 0) block.SetVector(ids[index], new Vector4(round));
            else block.Remove(ids[index]);
            // The message is built only on failure, since formatting it in each round would itself
            // allocate.
            for (int i = 0; i < ids.Length; i++)
                if (block.GetVector(ids[i]).W != expected[i]) Assert.Fail($"{block.GetVector(ids[i])} instead of {expected[i]} after round {round}");
        }

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
