namespace KX;

/// <summary>One part of the world's lighting: the value of the scene, an override, and the transition between them.</summary>
internal sealed class LightingLayer<T> where T : struct, ILightingSetting<T>, IEquatable<T>
{
    /// <summary>The scene's own value, restored after an override; null while there is neither an override nor a transition.</summary>
    private T? scene;
    private T target;
    private float seconds;
    private float passed;
    private bool isOverridden;
    private bool isMoving;

    /// <summary>Whether there is neither an override nor a transition, so that other code may change the light.</summary>
    public bool IsIdle => scene is null;

    public void SetScene(LitScene lit, in T? look, float seconds)
    {
        if (look is not { } wanted) return;
        scene = wanted;
        if (!isOverridden) StartTransition(lit, wanted, seconds);
    }

    /// <summary>Blends to an override or, when it is null, back to the value of the scene.</summary>
    public void Override(LitScene lit, in T? look, float seconds)
    {
        if (isOverridden ? target.Equals(look) : look is null) return;
        isOverridden = look is not null;
        scene ??= T.Read(lit);
        StartTransition(lit, look ?? scene.Value, seconds);
    }

    /// <summary>Advances the transition. Each step blends from the current light, so that it combines with changes by other code.</summary>
    public void Update(LitScene lit, float time)
    {
        if (!isMoving) return;
        passed += time;
        if (passed >= seconds) CompleteTransition(lit);
        else T.Read(lit).Lerp(target, passed / seconds).Show(lit);
    }

    /// <summary>Ends the override and the transition at once, and restores the scene's value, because the scene is no longer shown.</summary>
    public void RestoreScene(LitScene lit)
    {
        scene?.Show(lit);
        (scene, isOverridden, isMoving) = (null, false, false);
    }

    private void StartTransition(LitScene lit, in T look, float time)
    {
        (target, seconds, passed, isMoving) = (look, time, 0, true);
        if (time <= 0) CompleteTransition(lit);
    }

    private void CompleteTransition(LitScene lit)
    {
        target.Show(lit);
        isMoving = false;
        if (!isOverridden) scene = null;
    }
}
