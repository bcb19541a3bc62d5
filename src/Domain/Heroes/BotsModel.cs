namespace Grellix.Domain;

/// <summary>How many bots of each kind the player has earned.</summary>
public sealed class BotsModel(Lifetime lifetime) : Model(lifetime)
{
    /// <summary>Each is a figure in the world, so a level that makes no sense mustn't bring thousands.</summary>
    const int MOST_BOTS = 100;

    /// <summary>Its first level is the first crab that hunts.</summary>
    public const string Catchers = "Bot_Catchers";

    readonly BoostCollection<BotParameter> boosts = new(lifetime);

    public int CatchersCount => Count(BotParameter.CatchersCount);

    public int DeliversCount => Count(BotParameter.DeliversCount);

    public int WinterCatchersCount => Count(BotParameter.WinterCatchersCount);

    public int CaveDeliversCount => Count(BotParameter.CaveDeliversCount);

    public void RegisterBoosts(Lifetime lt, BotsBoostsDef? boostsDef, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        boosts.RegisterBoosts(lt, boostsDef, boostParams, info);

    public int Count(BotParameter parameter) => BigDouble.Min(boosts.GetValue(parameter), MOST_BOTS).RoundToIntUnsafe();
}
