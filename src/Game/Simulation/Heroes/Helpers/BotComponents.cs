namespace Grellix.Game;

/// <summary>A hero that acts by itself.</summary>
public struct BotComponent
{
    public StateMachine stateMachine;
    public Entity selfEntity;

    /// <summary>The prey that it has stood by in vain.</summary>
    public Entity avoided;

    public readonly ref HeroComponent hero => ref selfEntity.Get<HeroComponent>();
}

public struct BotCatcherComponent;

public struct BotDeliverComponent;

/// <summary>On a unit: the bot that hunts it.</summary>
public struct BotHuntTargetMarker
{
    public string catcherGuid;
}

/// <summary>The bot's load has changed this many seconds ago, so its label is shown.</summary>
public struct UpdateBotUiMarker
{
    public float time;

    /// <summary>Or the player has come to a carrier that rests, and is told what it waits for.</summary>
    public bool isResting;
}

/// <summary>What a bot does now.</summary>
public static class BotFsmStates
{
    public struct Hunt
    {
        public Entity target;

        public struct Walk;

        public struct Chase;

        public struct Attack;
    }

    public struct ReturnHome
    {
        public struct WaitHunt
        {
            public float lastTargetCheckTime;
            public float waitStartTime;
        }

        public struct WaitCargo;
    }

    public struct Delivery
    {
        public BigDouble reservedCargo;

        /// <summary>The player waits at a price for what it brings home, and it has come to the edge of his picture.</summary>
        public bool isHurried;
    }
}
