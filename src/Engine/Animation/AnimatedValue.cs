/*
 * Turns a clip's member path into compiled delegates that read and write the member as a Vector4,
 * whatever its real type. Bind picks the component and takes the delegates from a static cache,
 * which calls Compile for a type and path it has not seen. Compile resolves the path through
 * Member, then builds the getter with ToNumbers and the setter with FromNumbers and Assign. An
 * instance only pairs these shared delegates with one component.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;

namespace Engine.Animation;

/// <summary>Reads and sets an animated member of a component, which may be nested in records.</summary>
internal sealed class AnimatedValue
{
    /// <summary>
    /// Null marks a path that failed to compile, so binding it again returns null without another
    /// attempt or log entry.
    /// </summary>
    private static readonly ConcurrentDictionary<(Type, string), Access?> known = new();

    private readonly Component owner;
    private readonly Access access;

    private AnimatedValue(Component owner, Access access)
    {
        this.owner = owner;
        this.access = access;
    }

    /// <summary>
    /// The owner is a parameter and not captured, so one pair serves all components of the same
    /// type.
    /// </summary>
    private sealed record Access(Func<object, Vector4> Get, Action<object, Vector4> Set);

    /// <summary>
    /// Binds a member by the path that clips use, "Component.member.member". Returns null if the component is missing, or the member can't be
    /// animated.
    /// </summary>
    public static AnimatedValue? Bind(Transform part, string member)
    {
        int dot = member.IndexOf('.');
        string typeName = dot < 0 ? member : member[..dot];
        foreach (var component in part.GameObject.Components)
        {
            // Compares the exact type name without namespace or base classes. The first match
            // decides, even if its member then can't be animated.
            if (component.GetType().Name != typeName) continue;
            // Without a dot, the index is -1 and the whole text serves as both type name and path.
            var access = known.GetOrAdd((component.GetType(), member[(dot + 1)..]), static key => Compile(key.Item1, key.Item2));
            return access is null ? null : new AnimatedValue(component, access);
        }

        return null;
    }

    public Vector4 Get() => access.Get(owner);

    public void Set(Vector4 value)
    {
        if (owner) access.Set(owner, value);
    }

    private static Access? Compile(Type type, string path)
    {
        try
        {
            string[] names = path.Split('.');
            var owner = Expression.Parameter(typeof(object));
            var value = Expression.Parameter(typeof(Vector4));
            var typed = Expression.Convert(owner, type);
            // For "Position.X", this builds owner.Position and then owner.Position.X, checking
            // each step.
            var found = names.Aggregate((Expression)typed, Member);
            return new Access(
                Expression.Lambda<Func<object, Vector4>>(ToNumbers(found), owner).Compile(),
                Expression.Lambda<Action<object, Vector4>>(Assign(typed, names, FromNumbers(value, found.Type)), owner, value).Compile());
        }
        catch (ArgumentException exception)
        {
            Log.Error($"Clips can't animate {type.Name}.{path}: {exception.Message}");
            return null;
        }
    }

    /// <summary>Returns an expression that assigns a nested member. Structs on the way are copied, changed and assigned back.</summary>
    private static Expression Assign(Expression owner, ReadOnlySpan<string> names, Expression value)
    {
        var member = Member(owner, names[0]);
        if (names.Length == 1) return Expression.Assign(member, value);
        var inner = Expression.Variable(member.Type);
        // For the path "Position.X", this copies Position to the variable, sets X there, and then
        // stores the copy back. Without the last step, a struct's change would be lost with the
        // copy. A class instance is changed in place, so its member needs no setter.
        var steps = new List<Expression> { Expression.Assign(inner, member), Assign(inner, names[1..], value) };
        if (member.Type.IsValueType) steps.Add(Expression.Assign(member, inner));
        return Expression.Block(typeof(void), [inner], steps);
    }

    /// <summary>Returns an expression for a member. Throws unless the member is serialized, or belongs to a simple value such as a vector.</summary>
    private static Expression Member(Expression owner, string name)
    {
        // The fields of a vector are looked up directly, without the check for serialized members
        // that components and records need.
        bool isPlain = owner.Type.IsValueType && StoredTypes.CanStore(owner.Type) && !StoredTypes.IsRecord(owner.Type);
        if (!isPlain && TypeModel.Of(owner.Type).Find(name) is null) throw new ArgumentException($"{owner.Type.Name} has no serialized member {name}.");
        return Expression.PropertyOrField(owner, name);
    }

    /// <summary>
    /// Unused places are zero: true becomes (1, 0, 0, 0). Vectors repeat the member expression for
    /// each part, so a Vector3 property is read three times. Enums are not primitive and are
    /// rejected.
    /// </summary>
    private static Expression ToNumbers(Expression value) => value.Type switch
    {
        _ when value.Type == typeof(Vector4) => value,
        _ when value.Type == typeof(Color) => Expression.Convert(value, typeof(Vector4)),
        _ when value.Type == typeof(Vector3) => New(Part(value, "X"), Part(value, "Y"), Part(value, "Z")),
        _ when value.Type == typeof(Vector2) => New(Part(value, "X"), Part(value, "Y")),
        _ when value.Type == typeof(bool) => New(Expression.Condition(value, Expression.Constant(1f), Expression.Constant(0f))),
        { IsPrimitive: true } => New(Expression.Convert(value, typeof(float))),
        _ => throw new ArgumentException($"values of type {value.Type.Name} can't be interpolated."),
    };

    /// <summary>
    /// Reverses ToNumbers, which Compile calls first, so unsupported types have already thrown
    /// before they get here.
    /// </summary>
    private static Expression FromNumbers(Expression numbers, Type type)
    {
        var first = Part(numbers, "X");
        if (type == typeof(Vector4)) return numbers;
        if (type == typeof(Color)) return Expression.Convert(numbers, type);
        if (type == typeof(Vector3)) return Expression.New(type.GetConstructor([typeof(float), typeof(float), typeof(float)])!, first, Part(numbers, "Y"), Part(numbers, "Z"));
        if (type == typeof(Vector2)) return Expression.New(type.GetConstructor([typeof(float), typeof(float)])!, first, Part(numbers, "Y"));
        // An interpolated bool switches just above the middle: 0.5 is still false.
        if (type == typeof(bool)) return Expression.GreaterThan(first, Expression.Constant(0.5f));
        if (type == typeof(float)) return first;
        // A cast alone would cut 2.7 down to 2; rounding gives an int 3. Halves go to the even
        // neighbour, so 2.5 becomes 2.
        return Expression.Convert(Expression.Call(typeof(MathF), nameof(MathF.Round), null, first), type);
    }

    private static Expression New(params ReadOnlySpan<Expression> parts)
    {
        var all = new Expression[4];
        for (int i = 0; i < 4; i++) all[i] = i < parts.Length ? parts[i] : Expression.Constant(0f);
        return Expression.New(typeof(Vector4).GetConstructor([typeof(float), typeof(float), typeof(float), typeof(float)])!, all);
    }

    private static Expression Part(Expression value, string name) => Expression.Field(value, name);
}
