namespace Grellix.Game;

/// <summary>Tells the catchers' work how much time has passed: it goes on while the player is in another place.</summary>
public sealed class CatchersElsewhereSystem(World world, BotsModel bots) : GameSystem
{
    const float Rate = 5;

    float passed;

    public override void Update(float dt)
    {
        if ((passed += dt) < Rate) return;
        if (bots.CatchersCount + bots.WinterCatchersCount > 0) world.Execute(new LetCatchersWorkCommand(passed));
        passed = 0;
    }
}
