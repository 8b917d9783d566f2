// What is used of the runtime's assembly of this name, to compile against; never run.
namespace System.Runtime.InteropServices.JavaScript
{
    /// <summary>
    /// Signatures must agree with the runtime's own, since calls compiled against them are bound to
    /// the real members by name and types.
    /// </summary>
    public sealed class JSFunctionBinding
    {
        /// <summary>
        /// In `signature` the type of the result comes first, then those of the arguments.
        /// </summary>
        public static JSFunctionBinding BindManagedFunction(
            string name, int signatureHash, ReadOnlySpan<JSMarshalerType> signature) => null;
    }

    /** The type of an argument or result. */
    public sealed class JSMarshalerType
    {
        public static JSMarshalerType Boolean => null;
        public static JSMarshalerType Int32 => null;
        public static JSMarshalerType String => null;
        public static JSMarshalerType Array(JSMarshalerType element) => null;
        public static JSMarshalerType ArraySegment(JSMarshalerType element) => null;
    }

    /// <summary>
    /// A struct without reference fields, because the wrappers index a pointer to it, which C#
    /// refuses for a class.
    /// </summary>
    public struct JSMarshalerArgument
    {
        /// <summary>
        /// The type of the caller's `out` variable chooses among these overloads.
        /// </summary>
        public void ToManaged(out bool value) => value = false;
        public void ToManaged(out int value) => value = 0;
        public void ToManaged(out string value) => value = null;
        public void ToJS(int value) { }
        public void ToJS(string value) { }
        public void ToJS(string[] value) { }
        public void ToJS(ArraySegment<int> value) { }
        public void ToJS(Exception value) { }
    }
}
