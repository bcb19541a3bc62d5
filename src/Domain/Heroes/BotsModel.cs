namespace Grellix.Domain;

/// <summary>How many bots of each kind the player has earned.</summary>
public sealed class BotsModel(Lifetime lifetime) : Model(lifetime)
{
    readonly BoostCollection<BotParameter> boosts = new(lifetime);

    public int CatchersCount => Count(BotParameter.CatchersCount);

    public int DeliversCount => Count(BotParameter.DeliversCount);

    public int WinterCatchersCount => Count(BotParameter.WinterCatchersCount);

    public int CaveDeliversCount => Count(BotParameter.CaveDeliversCount);

    public void RegisterBoosts(Lifetime lt, BotsBoostsDef? boostsDef, FormulaContext<BigDouble> boostParams, BoostInfo info) =>
        boosts.RegisterBoosts(lt, boostsDef, boostParams, info);

    int Count(BotParameter parameter) => boosts.GetValue(parameter).RoundToIntUnsafe();
}
