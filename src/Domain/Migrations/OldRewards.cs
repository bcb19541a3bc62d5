namespace Grellix.Domain;

static class OldRewards
{
    /// <summary>Gives what an old game has earned, without a page for it. Currencies have come with its balances.</summary>
    public static void GiveOldReward(this CommandContext context, DropDef reward, HeroSkinsModel skins)
    {
        if (reward is CurrencyDropDef) return;
        foreach (var part in DropUtils.GetAllDrops(context.Execute(new BuildDropCommand(reward), default(Drop))))
        {
            if (part.ItemTypeIs("currency")) continue;
            if (!part.ItemTypeIs("hero_skin")) DropKinds.All.Open(context, part, "old_game");
            else if (skins.TryGet(part.ItemKey, out var skin)) skin.Data.IsUnlocked.Value = true; // nobody is shown where to put it on
        }
    }
}
