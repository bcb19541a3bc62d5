namespace Grellix.Engine;

/// <summary>Gives a scene object shape or behaviour. Its public fields can be set by the content files.</summary>
public abstract class Script
{
    public SceneObject Object => throw new NotImplementedException();

    public Transform Transform => Object.Transform;

    public bool Enabled { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    protected virtual void OnCreated()
    {
    }

    protected virtual void OnEnabled()
    {
    }

    protected virtual void OnStarted()
    {
    }

    protected virtual void OnFrame()
    {
    }

    protected virtual void OnDisabled()
    {
    }

    protected virtual void OnDestroyed()
    {
    }

    protected virtual void OnPaused(bool paused)
    {
    }

    protected virtual void OnQuitting()
    {
    }
}
