namespace KX;

/// <summary>One part of how the world is lit: what the scene says, what covers it, and the way from one to the other.</summary>
internal sealed class LightingLayer<T> where T : struct, ILightingSetting<T>, IEquatable<T>
{
    /// <summary>What the scene says. Known while it is covered or on its way; otherwise it is what one sees.</summary>
    private T? scene;
    private T target;
    private float seconds;
    private float passed;
    private bool isOverridden;
    private bool isMoving;

    /// <summary>Nobody wants anything here: the light is anybody's.</summary>
    public bool IsIdle => scene is null;

    public void SetScene(LitScene lit, in T? look, float seconds)
    {
        if (look is not { } wanted) return;
        scene = wanted;
        if (!isOverridden) MoveTo(lit, wanted, seconds);
    }

    /// <summary>Goes to what covers the scene now; with nothing left, back to what the scene says.</summary>
    public void Override(LitScene lit, in T? look, float seconds)
    {
        if (isOverridden ? target.Equals(look) : look is null) return;
        isOverridden = look is not null;
        scene ??= T.Read(lit);
        MoveTo(lit, look ?? scene.Value, seconds);
    }

    /// <summary>Each step goes from what is there now, so that it joins in with whatever else changes the light.</summary>
    public void Update(LitScene lit, float time)
    {
        if (!isMoving) return;
        passed += time;
        if (passed >= seconds) Arrive(lit);
        else T.Read(lit).Lerp(target, passed / seconds).Show(lit);
    }

    /// <summary>Gives a scene that is left what it says itself.</summary>
    public void Leave(LitScene lit)
    {
        scene?.Show(lit);
        (scene, isOverridden, isMoving) = (null, false, false);
    }

    private void MoveTo(LitScene lit, in T look, float time)
    {
        (target, seconds, passed, isMoving) = (look, time, 0, true);
        if (time <= 0) Arrive(lit);
    }

    private void Arrive(LitScene lit)
    {
        target.Show(lit);
        isMoving = false;
        if (!isOverridden) scene = null;
    }
}
