namespace Framework;

/// <summary>Marks a component whose object can't be reused: a pool destroys such objects when they are returned.</summary>
public interface IGameObjectPoolDontRecycle;
