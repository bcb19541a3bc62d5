namespace Grellix.Game;

/// <summary>Runs a purchase. Sellers may start one without looking for other flows, so each asks for itself whether it is the only one.</summary>
public interface ISellingRunner : IFlowRunnerBase;

public static class SellingRunners
{
    public static bool IsActive => Count > 0;

    /// <summary>For a purchase that has just begun: an earlier one goes on.</summary>
    public static bool IsAnotherActive => Count > 1;

    static int Count => App.Current.FlowRunners.Count(static runner => runner is ISellingRunner);
}
