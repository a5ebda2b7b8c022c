/*
 * Tests clips, controllers and sound banks from their JSON and WAV sources to playback in the
 * engine, and the errors the packer gives for bad ones. Three tests write sources through
 * PackedGame, call Pack and check its sorted errors; the first also opens the bundle and runs an
 * Animator. The last needs no packer: it records a Motion on a Rig and plays the clip on objects
 * built from the same bones. Time passes only through GameLoop.RunFrame, so the tests choose the
 * moments that they check.
 */
using Crafts.Movement;
using Engine.Animation;
using Engine.Audio;

namespace Packer.Tests;

public sealed class MovementTests
{
    [Fact]
    public void Packed_clips_controllers_and_sound_banks_can_be_loaded()
    {
        // The rule puts the files into all.bundle, where assets are loaded by file name without
        // extension. The hinge made below has no Light, so playback must also cope with the
        // Light.Intensity curve.
        using var game = new PackedGame(
            ("bundles.json", """{ "**": "all" }"""),
            ("door/open.anim", """
                {
                  "rate": 10, "events": [{ "time": 0.5, "method": "Creak", "text": "loud" }],
                  "parts": { "Hinge": { "rotation": [[0, 0, 0, 0], [1, 0, 270, 0]], "Light.Intensity": [[0, 1], [0.5, 3], [1, 1]] } }
                }
                """),
            ("door/door.controller", """
                {
                  "parameters": [{ "name": "open", "kind": "Bool" }],
                  "layers": [{ "name": "Door", "states": [
                    { "name": "Shut", "next": [{ "to": "Open", "when": ["open"] }] },
                    { "name": "Open", "clip": "./open.anim" }
                  ] }]
                }
                """),
            ("door/sounds.asset", """{ "type": "SoundBank", "events": [{ "path": "event:/Creak", "choices": [{ "clips": ["./creak.wav"] }] }] }"""));
        game.Write("door/creak.wav", WaveFile.Write(new AudioClip([1, 2, 3], 8000)));

        Assert.Empty(game.Pack());
        var bundle = game.Open("all.bundle");
        var door = new GameObject("Door");
        var hinge = new GameObject("Hinge");
        hinge.Transform.SetParent(door.Transform);
        var animator = door.AddComponent<Animator>();
        animator.Controller = bundle.Load<AnimatorController>("door");
        animator.SetBool("open", true);
        // The frames add up to 0.5 s, half of the way from 0 to 270 degrees, hence 135. Turning
        // the shorter way round, by -90 degrees, would give 315 instead.
        GameLoop.RunFrame(0.3);
        GameLoop.RunFrame(0.2);
        Assert.Equal(135, hinge.Transform.EulerAngles.Y, 0.5f);
        Assert.Equal("Creak", Assert.Single(bundle.Load<AnimationClip>("open")!.Events).Method);
        Assert.Equal(3, bundle.Load<SoundBank>("sounds")!.Events[0].Choices[0].Clips[0].Samples.Length);
    }

    [Fact]
    public void Errors_in_animation_clips_and_controllers_name_the_field()
    {
        using var game = new PackedGame(
            ("late.anim", """{ "parts": { "Hinge": { "position": [[1, 0], [0, 1]] } } }"""),
            ("odd.controller", """{ "layers": [{ "states": [{ "name": "A", "klip": 3 }] }] }"""));
        // The errors come sorted, so late.anim, whose keys run backwards from 1 s to 0 s, is at
        // index 0.
        var errors = game.Pack();
        Assert.Equal(2, errors.Length);
        Assert.Contains("Hinge: position", errors[0]);
        Assert.Contains("klip", errors[1]);
    }

    [Fact]
    public void Names_in_controllers_and_clips_that_refer_to_nothing_and_events_that_skills_skip_are_reported()
    {
        // The three transitions from calm have one mistake each. Of the two clip events, the one
        // at exactly 0.03 s is not among those skipped.
        using var game = new PackedGame(
            ("roar.anim", """
                {
                  "events": [{ "time": 0.02, "method": "Roar" }, { "time": 0.03, "method": "PlayAudioBind", "text": "event:/Roar" }],
                  "parts": { "Jaw": { "position": [[0, 0], [1, 1]] } }
                }
                """),
            ("bear.controller", """
                {
                  "parameters": [{ "name": "angry", "kind": "Bool" }, { "name": "skillSpeed", "value": 1 }],
                  "layers": [{ "name": "Base", "states": [
                    { "name": "calm", "next": [{ "to": "raor", "when": ["angry"] }, { "to": "roar", "when": ["agnry"] }, { "to": "roar", "when": ["angry > much"] }] },
                    { "name": "roar", "clip": "./roar.anim", "speedBy": "skillSpeed" }
                  ] }]
                }
                """),
            ("bank.asset", """{ "type": "SoundBank", "events": [{ "path": "event:/Growl" }] }"""));
        // The bank has no event:/Roar either, but that is not reported while the controller has
        // errors; it appears once the controller is gone.
        Assert.Equal(
            [
                "bear.controller: Base: calm: \"angry > much\" doesn't compare with a number.",
                "bear.controller: Base: calm: the parameter agnry doesn't exist.",
                "bear.controller: Base: calm: there is a transition to the state raor, which doesn't exist.",
                "bear.controller: roar: skills skip the first 0.03 s of this clip, and so its event Roar at 0.02 s.",
            ],
            game.Pack());

        game.Delete("bear.controller");
        Assert.Equal(["roar.anim: there is no sound event event:/Roar; did you mean event:/Growl?"], game.Pack());
        game.Write("bank.asset", """{ "type": "SoundBank", "events": [{ "path": "event:/Roar" }] }""");
        Assert.Empty(game.Pack());
    }

    [Fact]
    public void Clip_baked_from_a_procedural_motion_keeps_a_foot_planted_and_loops_the_tail_seamlessly()
    {
        // The leg is about 0.806 long when straight, and the foot's target is 0.808 from the
        // resting hip, so the motion lowers the body by 0.1 to bring it within reach.
        var rig = new Rig().Add("Body", "", new(0, 1, 0)).AddPair("Body", ("Thigh", new(0.2f, 0.9f, 0)), ("Calf", new(0.2f, 0.5f, 0.05f)), ("Foot", new(0.2f, 0.1f, 0)))
            .AddChain("Tail", "Body", 0.8f, new(0, 1, -0.3f), new(0, 1, -0.6f));
        var clip = new Motion(1, (pose, time) => pose.Move("Body", 0.1f * Cycle.Wave(time), -0.1f, 0).Turn("Body", 10, 30 * Cycle.Wave(time, 0.3f))
            .Reach("Thigh R", "Calf R", "Foot R", new(0.25f, 0.1f, 0.1f), Vector3.UnitZ))
        { Repeats = true }.Record(rig, "sway");

        var bones = new List<GameObject>();
        foreach (var bone in rig.Bones)
        {
            var made = new GameObject(bone.Name);
            // Parent is an index into the same list, which works only because a parent comes
            // before its children.
            if (bone.Parent >= 0) made.Transform.SetParent(bones[bone.Parent].Transform);
            made.Transform.Position = bone.Place;
            bones.Add(made);
        }

        var figure = new GameObject("Figure");
        bones[0].Transform.SetParent(figure.Transform);
        var player = figure.AddComponent<ClipPlayer>();
        player.AddClip(clip, "sway");
        player.Play("sway");
        var swings = new List<float>();
        for (int frame = 0; frame < 30; frame++)
        {
            GameLoop.RunFrame(1 / 30.0);
            // The target is the one given to Reach. The body sways and turns above it, so a foot
            // that merely followed the body would leave it.
            Assert.True(Vector3.Distance(new(0.25f, 0.1f, 0.1f), bones[rig.Find("Foot R")].Transform.Position) < 0.01f, $"frame {frame}");
            swings.Add(bones[rig.Find("Tail 2")].Transform.Position.X);
        }

        // The 30 frames cover the one second of the loop, so the last sample and the first are one
        // frame apart. The step between them may therefore be hardly larger than the largest step
        // elsewhere. The lower limit of 0.01 rules out a tail that passes because it hangs still.
        float largestStep = swings.Zip(swings.Skip(1), static (one, next) => MathF.Abs(next - one)).Max();
        Assert.True(largestStep > 0.01f && MathF.Abs(swings[0] - swings[^1]) < largestStep * 1.5f, string.Join(' ', swings));
    }
}
