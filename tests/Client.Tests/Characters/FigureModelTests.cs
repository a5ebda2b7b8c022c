/*
 * Checks that one figure's model slots and material effects end in the right state however
 * requests, loads and effects interleave. A test gives a slot a RentedModel, and Run updates the
 * figure's task queue by hand, so a load lasts a chosen number of updates. Advance moves the time
 * of effects separately, through the RenderManager. A finished load takes an object from the Pool
 * and Hang puts it under the slot's bone; destroying the task gives the object back. Since the
 * objects are reused and counted, AssertAllReturned finds both missing models and leftovers of
 * effects.
 */
using Client.Tests.Resources;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Assets;
using Framework;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Characters;

/// <summary>Tests a character with three bones, each with a model slot, and a model pool that needs no files.</summary>
public sealed class FigureModelTests : IDisposable
{
    private readonly BundledGame game = new();
    private readonly Pool pool = new();
    private readonly ModelContext figure;
    private readonly ModelSlot<RentedModel>[] slots;

    public FigureModelTests()
    {
        // Both materials are bundled before the game starts. The test of dissolved characters
        // recognises the first by its name.
        foreach (string name in new[] { "DissolveMat", "SpecialStateMat" })
            game.With($"Shader/Materials/{name}.mat", null, TestBundles.Material(new Material(Shader.Find("Engine/Lit")) { Name = name }));
        game.Start().Add<RenderManager>();
        figure = new ModelContext(new GameObject("figure"));
        figure.Root.Transform.SetParent(new GameObject("agent").Transform);
        figure.MaterialView.InitShaderView(17, needRegister: true);
        // The bones are the root's only children, so a child count equal to the number of slots
        // later proves that no model was left beside them.
        slots = [.. new[] { "head", "hand", "back" }.Select(name =>
        {
            var bone = new GameObject(name).Transform;
            bone.SetParent(figure.Root.Transform);
            return new ModelSlot<RentedModel>(figure, model => Hang(model, bone));
        })];
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_model_slot_shows_the_last_requested_model_despite_late_and_failed_loads()
    {
        // The slow load needs three unfinished updates and gets at most two before the next
        // requests, so it is still pending when it is superseded. The broken one is superseded
        // before any update.
        var (slot, slow, broken, right) = (slots[0], pool.Rent(frames: 3), pool.Rent(fails: true), pool.Rent());
        slot.Request(slow);
        Run(2);
        slot.Request(broken);
        slot.Request(right);
        // Hiding is requested while the right model is still loading, so it has to be applied once
        // the model arrives.
        slot.Hide(true);
        Run(6);
        Assert.Same(right, slot.Shown);
        Assert.False(right.modelObj!.GetComponentInChildren<MeshRenderer>(includeInactive: true)!.GameObject.ActiveSelf);

        // A failed load leaves the slot empty, and the model can be requested again.
        slot.Request(pool.Rent(fails: true));
        Run(2);
        Assert.Equal((null, null), (slot.Shown, slot.Requested));
        // The failed request also displaced the model shown before, so that object has to be back
        // in the pool too.
        pool.AssertAllReturned();
    }

    [Fact]
    public void Emptying_the_model_slots_of_a_character_after_random_changes_returns_every_model_to_its_pool()
    {
        // The fixed seed repeats the same sequence in each run, so a failure can be reproduced.
        var random = new Random(7);
        for (int i = 0; i < 10_000; i++)
        {
            var slot = slots[random.Next(slots.Length)];
            switch (random.Next(10))
            {
                // Four steps in ten request a model that needs 0 to 3 unfinished updates. One in
                // five of these fails to load, and one in nine is refused by Hang.
                case < 4: slot.Request(pool.Rent(random.Next(4), random.Next(5) == 0, random.Next(9) == 0)); break;
                case 4: slot.Request(null); break;
                case 5: slot.Hide(random.Next(2) == 0); break;
                case 6: figure.MaterialView.PlayHighLight(1); break;
                case 7: figure.MaterialView.PlayDissolve(1, random.Next(2) == 0); break;
                case 8: figure.MaterialView.PlayUnusualState(Color.Red, 1); break;
                // About one step in fifty drops the models and stops the queue at once. The loop
                // goes on with the same slots, which must remain usable. The other nines do
                // nothing.
                case 9 when random.Next(5) == 0:
                    foreach (var each in slots) each.Discard();
                    figure.Queue.StopAllTask();
                    break;
            }

            // With 0 to 2 updates per step, requests often overtake loads that are still running.
            Run(random.Next(3));
        }

        foreach (var slot in slots) slot.Request(null);
        // The longest load finishes in its fourth update, so 20 leave ample room. The test never
        // calls Advance, so materials must be restored when a model leaves its slot, without
        // waiting for effects to run out.
        Run(20);
        Assert.True(figure.Queue.IsAllTaskFinished());
        Assert.All(slots, static slot => Assert.Null(slot.Shown));
        pool.AssertAllReturned();
        Assert.Equal(slots.Length, figure.Root.Transform.ChildCount);
        Assert.Null(figure.Root.GetComponentInChildren<Renderer>(includeInactive: true));
    }

    [Fact]
    public void A_highlight_is_visible_only_on_its_own_character_also_after_a_dissolve()
    {
        var (mine, other) = (pool.Rent(), pool.Rent());
        slots[0].Request(mine);
        Run(2);
        // This model is loaded by hand and belongs to no slot. It shares its material with the
        // first one, so a highlight written to the shared material would light both.
        other.Run();
        other.Update();
        figure.MaterialView.PlayDissolve(1, revert: true);
        Advance(1, 1);
        figure.MaterialView.PlayHighLight(0.5f);
        Assert.Equal((true, false), (IsLit(mine), IsLit(other)));
        // The first step reaches the end of the highlight, and the step of zero gives the manager
        // another update without moving time.
        Advance(0.5f, 0);
        Assert.False(IsLit(mine));
    }

    [Fact]
    public void A_highlight_is_visible_on_a_model_that_replaced_a_dissolving_one()
    {
        slots[0].Request(pool.Rent());
        Run(2);
        figure.MaterialView.PlayDissolve(1, revert: false);
        var next = pool.Rent();
        // No time has passed since the dissolve began, so the old model is replaced at its very
        // start. The full second passes only afterwards.
        slots[0].Request(next);
        Run(2);
        Advance(1, 0);
        figure.MaterialView.PlayHighLight(0.5f);
        Assert.True(IsLit(next));
    }

    [Fact]
    public void A_tint_ends_on_time_even_if_another_tint_is_requested_or_a_model_is_added()
    {
        slots[0].Request(pool.Rent());
        Run(2);
        figure.MaterialView.PlayUnusualState(Color.Red, 1);
        Advance(0.5f);
        Assert.Equal(Color.Red, ColorOf(slots[0]));
        // The red tint started at 0 and ends at 1. Blue is requested at 0.5 and would last until
        // 1.5 if it restarted the clock, yet at 1 both models must be without colour.
        figure.MaterialView.PlayUnusualState(Color.Blue, 1);
        slots[1].Request(pool.Rent());
        Run(2);
        Advance(0.5f, 0);
        Assert.Equal(default, ColorOf(slots[0]));
        Assert.Equal(default, ColorOf(slots[1]));

        static Color ColorOf(ModelSlot<RentedModel> slot)
        {
            var block = new MaterialBlock();
            slot.Shown!.Skin.GetBlock(block);
            return block.GetColor("_Color");
        }
    }

    [Fact]
    public void A_dissolved_character_stays_invisible_after_a_highlight_a_tint_or_the_clearing_of_material_caches()
    {
        slots[0].Request(pool.Rent());
        Run(2);
        figure.MaterialView.PlayDissolve(1, revert: false);
        Advance(1, 1);
        // The caches are emptied while the dissolved renderer still uses its material, which must
        // survive this.
        KX.Core.Facade.GetManager<RenderManager>().Clear();
        Assert.True(slots[0].Shown!.Skin.SharedMaterial);
        figure.MaterialView.PlayHighLight(0.5f);
        figure.MaterialView.PlayUnusualState(Color.Red, 0.5f);
        // This model arrives after the dissolve has ended and must still appear fully dissolved,
        // with a cutout of 1.
        slots[1].Request(pool.Rent());
        Run(2);
        foreach (var slot in slots[..2])
        {
            var block = new MaterialBlock();
            slot.Shown!.Skin.GetBlock(block);
            Assert.Equal(("DissolveMat", 1), (slot.Shown.Skin.SharedMaterial!.Name, block.GetFloat("_DissolveCutout")));
        }
    }

    [Fact]
    public void A_tinted_model_keeps_its_texture_also_when_another_has_a_material_of_the_same_name()
    {
        foreach (var slot in slots[..2])
        {
            var model = pool.Rent();
            slot.Request(model);
            // Set before the first Run, because Update reads it when the load finishes. The two
            // materials share a name but not a texture, so a lookup by name alone would mix them
            // up.
            model.OwnMaterial = new Material(Shader.Find("Engine/Lit")) { Name = "body", MainTexture = new Texture2D(1, 1) };
        }

        Run(4);
        figure.MaterialView.PlayUnusualState(Color.Red, 1);
        Assert.All(slots[..2], static slot => Assert.Same(slot.Shown!.OwnMaterial!.MainTexture, slot.Shown.Skin.SharedMaterial!.MainTexture));
    }

    private static bool IsLit(RentedModel model) => model.Skin.SharedMaterial!.IsKeywordEnabled("HIGH_LIGHT_ON");

    private static bool Hang(RentedModel model, Transform bone)
    {
        // A refused model hangs on the bone already when false is returned. Pool.Return detaches
        // it again.
        model.modelObj!.Transform.SetParent(bone);
        return !model.FitsNowhere;
    }

    private void Run(int frames)
    {
        for (int i = 0; i < frames; i++) figure.Queue.UpdateTaskes();
    }

    private static void Advance(params float[] seconds)
    {
        foreach (float step in seconds) KX.Core.Facade.GetManager<RenderManager>().Advance(step);
    }

    private sealed class Pool
    {
        private readonly Material paint = new(Shader.Find("Engine/Lit"));
        private readonly Stack<GameObject> free = [];
        /// <summary>
        /// Counts objects created and destroyed, not rentals: reusing a free object changes
        /// neither.
        /// </summary>
        private int made, destroyed;

        public RentedModel Rent(int frames = 0, bool fails = false, bool fitsNowhere = false) => new(this, frames, fails) { FitsNowhere = fitsNowhere };

        public GameObject Take()
        {
            // The object returned last is reused first, so anything an effect left on it soon
            // meets its next user.
            if (free.TryPop(out var model)) return model;
            made++;
            var skin = new GameObject("skin").AddComponent<MeshRenderer>();
            skin.SharedMaterial = paint;
            skin.GameObject.AddComponent<MeshRenderInfo>();
            skin.Transform.SetParent(new GameObject("model").Transform);
            // The renderer sits on a child and callers get the parent, which is why Skin searches
            // the children.
            return skin.Transform.Parent!.GameObject;
        }

        public void Return(GameObject model)
        {
            model.Transform.SetParent(null);
            // An object with this component must not be reused. It is destroyed and counted, so
            // that the balance of the pool still holds.
            if (model.GetComponent<IGameObjectPoolDontRecycle>() is null)
            {
                free.Push(model);
                return;
            }

            destroyed++;
            EngineObject.DestroyNow(model);
        }

        /// <summary>Asserts that no model is rented any more, and that the pooled ones have their original material and state.</summary>
        public void AssertAllReturned()
        {
            // With 3 made and 1 destroyed, 2 different objects must be free. Distinct keeps an
            // object returned twice from standing in for a missing one.
            Assert.Equal(made, destroyed + free.Distinct().Count());
            var block = new MaterialBlock();
            foreach (var model in free)
            {
                var skin = model.GetComponentInChildren<MeshRenderer>(includeInactive: true)!;
                skin.GetBlock(block);
                Assert.Equal((paint, true, true), (skin.SharedMaterial, skin.GameObject.ActiveSelf, block.IsEmpty));
            }
        }
    }

    private sealed class RentedModel(Pool pool, int frames, bool fails) : PrefabLoadTask
    {
        private int left = frames;

        public bool FitsNowhere { get; init; }

        /// <summary>The material to load this model with. Null for the one that the other models of the pool share.</summary>
        public Material? OwnMaterial { get; set; }

        public MeshRenderer Skin => modelObj!.GetComponentInChildren<MeshRenderer>(includeInactive: true)!;

        public override void Run()
        {
        }

        public override bool Update()
        {
            // With 3 frames, three calls return false and the fourth finishes the load. With 0,
            // the first call does.
            if (left-- > 0) return false;
            // A failed load also reports that it is finished, but leaves modelObj null.
            if (!fails) modelObj = pool.Take();
            if (OwnMaterial) Skin.SharedMaterial = OwnMaterial;
            return true;
        }

        public override void Destroy()
        {
            if (modelObj) pool.Return(modelObj!);
            // Forgetting the object makes a second Destroy harmless, so it enters the pool only
            // once.
            modelObj = null;
        }
    }
}
