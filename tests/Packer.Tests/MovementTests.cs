using Engine.Animation;
using Engine.Audio;

namespace Packer.Tests;

public sealed class MovementTests
{
    [Fact]
    public void Clips_controllers_and_sounds_come_out_of_their_sources()
    {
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
        GameLoop.RunFrame(0.3);
        GameLoop.RunFrame(0.2);
        Assert.Equal(135, hinge.Transform.EulerAngles.Y, 0.5f);
        Assert.Equal("Creak", Assert.Single(bundle.Load<AnimationClip>("open")!.Events).Method);
        Assert.Equal(3, bundle.Load<SoundBank>("sounds")!.Events[0].Choices[0].Clips[0].Samples.Length);
    }

    [Fact]
    public void Mistakes_in_movements_are_named()
    {
        using var game = new PackedGame(
            ("late.anim", """{ "parts": { "Hinge": { "position": [[1, 0], [0, 1]] } } }"""),
            ("odd.controller", """{ "layers": [{ "states": [{ "name": "A", "klip": 3 }] }] }"""));
        var mistakes = game.Pack();
        Assert.Equal(2, mistakes.Length);
        Assert.Contains("Hinge: position", mistakes[0]);
        Assert.Contains("klip", mistakes[1]);
    }
}
