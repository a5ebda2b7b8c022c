using Startup;

namespace KX.Core;

/// <summary>The entry component of every scene: the first one starts the game, and each enters its scene.</summary>
public abstract class StartUp : Behaviour
{
    /// <summary>The name of the object with the manager components, which persists across scenes.</summary>
    public const string gameMgrName = Facade.ManagerObject;

    /// <summary>The entry component of the scene that was loaded last.</summary>
    public static StartUp? instance { get; private set; }

    public virtual bool IsInitScene() => false;

    protected override void OnAdded()
    {
        instance = this;
        if (GameObject.Find(gameMgrName) is null)
        {
            if (IsFreeWalkMode())
            {
                OnFreeWalkStartUp();
                return;
            }

            GameObject.KeepAcrossScenes(new GameObject(gameMgrName));
            try
            {
                OnGameStartUp();
            }
            catch (Exception exception)
            {
                // The start can't continue, and without a message the player would wait for ever.
                Log.Exception(exception, this);
                if (!FileProblem.IsLasting(exception)) CrashLoopGuard.Fail(exception.Message);
                Application.ShowFailure(FileProblem.Explain(exception, Folders.Lasting));
                Application.Quit("the start failed");
                return;
            }
        }

        if (Scenes.Loaded.Count == 1) OnEnterScene();
        else OnEnterAddtiveScene();
    }

    /// <summary>Starts the game. Called once per run, in the first scene.</summary>
    protected virtual void OnGameStartUp()
    {
    }

    protected virtual void OnFreeWalkStartUp()
    {
    }

    protected virtual void OnEnterScene()
    {
    }

    /// <summary>Called when the scene was added to others that stay loaded.</summary>
    protected virtual void OnEnterAddtiveScene()
    {
    }

    /// <summary>Whether the scene is opened for a walk-through, without the game.</summary>
    protected virtual bool IsFreeWalkMode() => false;
}
