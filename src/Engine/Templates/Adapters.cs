using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>Something in a template that isn't seen itself: it converts values of the view, or applies them to elements.</summary>
public abstract class ViewPart
{
    protected internal abstract void Bind(Element around, ViewBinder binder);
}

/// <summary>Gives the template one more variable, worked out from those of the view.</summary>
public abstract class ViewAdapter<T> : ViewPart
{
    /// <summary>What the variable is called from here on.</summary>
    public string name = "";

    protected abstract ViewVariable<T> MakeVariable(string name);

    /// <summary>Looks up what it reads.</summary>
    protected abstract void Find(ViewBinder binder);

    /// <summary>Runs again when anything that it read has changed.</summary>
    protected abstract T Adapt();

    protected internal override void Bind(Element around, ViewBinder binder)
    {
        Find(binder);
        var variable = MakeVariable(name);
        variable.Source = new Computed<T>(binder.Lifetime, Adapt, name: name);
        binder.Add(variable);
    }
}

/// <summary>Changes elements when a value of the view has changed.</summary>
public abstract class ViewApplicator : ViewPart
{
    public ViewExpression? source;

    protected abstract void Apply(ViewVariable value);

    protected internal override void Bind(Element around, ViewBinder binder)
    {
        if (source is null || binder.Bind(this, source) is not { } variable) return;
        binder.Watch(around, () => Apply(variable), static () => { }, static () => { });
    }
}

/// <summary>An adapter of one value that gives a number.</summary>
public abstract class FloatAdapter : ViewAdapter<float>
{
    public ViewExpression? source;

    protected ViewVariable? Source { get; private set; }

    protected override ViewVariable<float> MakeVariable(string name) => new ViewVariableFloat(name);

    protected override void Find(ViewBinder binder) => Source = source is null ? null : binder.Bind(this, source);
}

public sealed class BoolToFloatAdapter : FloatAdapter
{
    public float trueFloat = 1;
    public float falseFloat;

    protected override float Adapt() => Source?.IsTrue == true ? trueFloat : falseFloat;
}

public sealed class IntToFloatAdapter : FloatAdapter
{
    protected override float Adapt() => Source?.Number ?? 0;
}

/// <summary>A bonus as the factor that it makes: 0.25 becomes 1.25.</summary>
public sealed class FloatToMultiplierAdapter : FloatAdapter
{
    public int precision = 100;

    public static float Convert(float value, int precision) => MathF.Round((value + 1) * precision, MidpointRounding.ToEven) / precision;

    protected override float Adapt() => Convert(Source?.Number ?? 0, precision);
}

/// <summary>A share as whole parts of a hundred.</summary>
public sealed class FloatToPercentAdapter : FloatAdapter
{
    public static float Convert(float value) => MathF.Round(value * 100, MidpointRounding.ToEven);

    protected override float Adapt() => Convert(Source?.Number ?? 0);
}

/// <summary>Whether all conditions hold, or any. They are asked in order, and no further than needed.</summary>
public sealed class MultiConditionAdapter : ViewAdapter<bool>
{
    public enum MultiConditionMode
    {
        All,
        Any,
    }

    public MultiConditionMode mode;
    public List<Condition> conditions = [];

    protected override ViewVariable<bool> MakeVariable(string name) => new ViewVariableFlag(name);

    protected override void Find(ViewBinder binder) => conditions.ForEach(condition => condition.Find(binder));

    protected override bool Adapt() =>
        mode == MultiConditionMode.All ? conditions.TrueForAll(static condition => condition.IsTrue()) : conditions.Exists(static condition => condition.IsTrue());

    /// <summary>Compares a value of the view, on the left of the sign, with another one or a constant.</summary>
    public abstract class Condition
    {
        public ViewExpression? right;

        protected ViewVariable? Right { get; private set; }

        public abstract bool IsTrue();

        protected internal virtual void Find(ViewBinder binder) => Right = right is null ? null : binder.Bind(this, right);
    }
}

public enum Comparer
{
    Equal,
    NotEqual,
    GreaterOrEqual,
    LessOrEqual,
    Greater,
    Less,
}

public sealed class MultiConditionAdapter_Boolean : MultiConditionAdapter.Condition
{
    public enum BooleanComparer
    {
        IsTrue,
        IsFalse,
    }

    public BooleanComparer comparer;

    public override bool IsTrue() => Right?.IsTrue == (comparer == BooleanComparer.IsTrue);
}

/// <summary>Compares numbers. Floats count as equal when they nearly are.</summary>
public class MultiConditionAdapter_Float : MultiConditionAdapter.Condition
{
    /// <summary>A number, or another value in braces.</summary>
    public Bound<float> left;
    public Comparer comparer;

    ViewVariable? other;

    public override bool IsTrue()
    {
        if (Right is null) return false;
        var (value, with) = (Right.Number, other?.Number ?? left.Value);
        return comparer switch
        {
            Comparer.Equal => AreSame(value, with),
            Comparer.NotEqual => !AreSame(value, with),
            Comparer.GreaterOrEqual => value >= with,
            Comparer.LessOrEqual => value <= with,
            Comparer.Greater => value > with,
            _ => value < with,
        };
    }

    protected virtual bool AreSame(float one, float other) =>
        Math.Abs(one - other) < Math.Max(1e-6f * Math.Max(Math.Abs(one), Math.Abs(other)), float.Epsilon * 8);

    protected internal override void Find(ViewBinder binder)
    {
        base.Find(binder);
        other = left.Expression is { } expression ? binder.Bind(this, expression) : null;
    }
}

public sealed class MultiConditionAdapter_Integer : MultiConditionAdapter_Float
{
    protected override bool AreSame(float one, float other) => one == other;
}

public sealed class BoolToImageColorApplicator : ViewApplicator
{
    public Color trueColor = Color.White;
    public Color falseColor = Color.White;
    public Picture? target;

    protected override void Apply(ViewVariable value)
    {
        if (target is not null) target.Tint = value.IsTrue ? trueColor : falseColor;
    }
}

public sealed class ColorValuePair
{
    public float rangeValue;
    public Color color = Color.White;
}

/// <summary>Blends between the colours of the two stops around the value. Outside all stops the colour stays.</summary>
public sealed class ImageColorRangeApplicator : ViewApplicator
{
    public List<ColorValuePair> colorValuePairs = [];
    public Picture? target;

    protected internal override void Bind(Element around, ViewBinder binder)
    {
        if (target is not null && colorValuePairs.Count > 0) target.Tint = colorValuePairs[^1].color;
        base.Bind(around, binder);
    }

    protected override void Apply(ViewVariable variable)
    {
        var value = variable.Number;
        for (var i = 1; i < colorValuePairs.Count; i++)
        {
            var (lower, upper) = (colorValuePairs[i - 1], colorValuePairs[i]);
            if (value < lower.rangeValue || value > upper.rangeValue) continue;
            if (target is not null) target.Tint = Color.Lerp(lower.color, upper.color, upper.rangeValue > lower.rangeValue ? (value - lower.rangeValue) / (upper.rangeValue - lower.rangeValue) : 0);
            return;
        }
    }
}

/// <summary>Makes an element as large as a share of another one.</summary>
public sealed class RectTransformDeltaSizeApplicator : ViewApplicator
{
    public Element? target;
    public Element? targetParent;
    public bool scaleWidth;
    public bool scaleHeight;
    public System.Numerics.Vector2 minDeltaSize;

    float share;

    protected override void Apply(ViewVariable value)
    {
        share = value.Number;
        Fit();
    }

    protected internal override void Bind(Element around, ViewBinder binder)
    {
        base.Bind(around, binder);
        Frame.On(FrameStep.Interface, binder.Lifetime, Fit); // the other element has its size only once it is laid out
    }

    void Fit()
    {
        if (target is null || targetParent is null) return;
        var (width, height) = (target.width, target.height);
        if (scaleWidth) target.width = Math.Max(minDeltaSize.X, share * targetParent.Bounds.Width);
        if (scaleHeight) target.height = Math.Max(minDeltaSize.Y, share * targetParent.Bounds.Height);
        if (target.width != width || target.height != height) target.ChangeLayout();
    }
}
