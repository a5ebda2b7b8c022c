using Engine.Rendering;
using KX;
using KX.Core;
using KX.Game;
using KX.Utility;

namespace Client.Tests.Cameras;

/// <summary>The whole camera behind somebody who stands in an empty scene.</summary>
public sealed class CameraViewTests : IDisposable
{
    private readonly Transform hero = new GameObject("hero").Transform;
    private readonly CameraView view;

    public CameraViewTests()
    {
        PrefsUtil.SetInt("cameraMode", 0);
        var target = Child("target", hero);
        target.LocalPosition = new Vector3(0, 1.5f, 0);
        var rig = Child("rig", null);
        Child("ShakeTarget", rig);
        Child("eye", rig).GameObject.AddComponent<Camera>();
        var curves = rig.GameObject.AddComponent<CameraData>();
        curves.threeDYCurve = AnimationCurve.Constant(1);
        curves.dragCameraAngle2Time = curves.scaleCameraDistance2Speed = AnimationCurve.Constant(300);
        curves.scaleSpeed2DecTime = AnimationCurve.Constant(0.1f);
        view = rig.GameObject.AddComponent<CameraView>();
        view.Init(target);
    }

    public void Dispose()
    {
        PrefsUtil.SetInt("cameraMode", 1);
        Scenes.DestroyAll();
        Facade.End();
    }

    /// <summary>Frozen twice, bitten while it was lent, its new friend dead: whoever lets go finds the hero.</summary>
    [Theory]
    [InlineData("CAMERA_FREEZE", "CAMERA_FREEZE", "CAMERA_UNFREEZE")]
    [InlineData("CAMERA_BITE_START", "CAMERA_BITE_START", "CAMERA_BITE_END")]
    [InlineData("CAMERA_SET_LOOK_AT_TRANSFORM", "CAMERA_FREEZE", "CAMERA_BITE_END")]
    [InlineData("CAMERA_SET_LOOK_AT_TRANSFORM", "CAMERA_BITE_START", "")]
    public void It_comes_back_to_the_hero(string first, string second, string last)
    {
        var other = new GameObject("other");
        other.Transform.Position = new Vector3(100, 0, 0);
        Tell(first, other.Transform);
        Tell(second, other.Transform);
        hero.Position = new Vector3(5, 0, 5);
        GameLoop.RunFrame(0.02);
        Assert.True(DistanceToHero() > 10.1f);
        if (last.Length > 0) Tell(last, null);
        else GameObject.Destroy(other);
        GameLoop.RunFrame(0.02);
        GameLoop.RunFrame(0.02);
        Assert.Equal(10, DistanceToHero(), 0.01f);
    }

    private float DistanceToHero() => Vector3.Distance(view.Transform.Position, hero.Position + new Vector3(0, 1.5f, 0));

    private void Tell(string name, object? body) => view.OnMessage(new Message(name, body));

    private static Transform Child(string name, Transform? parent)
    {
        var child = new GameObject(name).Transform;
        child.SetParent(parent);
        return child;
    }
}
