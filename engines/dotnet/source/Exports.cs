// Puts the helpers within reach of JavaScript. The platform's own tools would generate this: the runtime
// finds the registration, and the wrapper of each helper, by their names.
using System;
using System.Globalization;
using System.Runtime.InteropServices.JavaScript;

namespace Sievelab
{
    /// <summary>
    /// A wrapper reads the helper's arguments from the third place on, and leaves an exception in the
    /// first place or the result in the second.
    /// </summary>
    public static unsafe partial class Helpers
    {
        internal static void __Wrapper_RegexMatches_1(JSMarshalerArgument* places)
        {
            try
            {
                places[2].ToManaged(out string pattern);
                places[3].ToManaged(out string input);
                places[4].ToManaged(out int options);
                places[5].ToManaged(out bool isGlobal);
                places[1].ToJS(new ArraySegment<int>(RegexMatches(pattern, input, options, isGlobal)));
            }
            catch (Exception exception)
            {
                places[0].ToJS(Describe(exception));
            }
        }

        internal static void __Wrapper_RegexGroupNames_1(JSMarshalerArgument* places)
        {
            try
            {
                places[1].ToJS(RegexGroupNames());
            }
            catch (Exception exception)
            {
                places[0].ToJS(Describe(exception));
            }
        }

        internal static void __Wrapper_RegexReplace_1(JSMarshalerArgument* places)
        {
            Replace(places, RegexReplace);
        }

        internal static void __Wrapper_RegexListReplace_1(JSMarshalerArgument* places)
        {
            Replace(places, RegexListReplace);
        }

        internal static void __Wrapper_RegexReplacementCount_1(JSMarshalerArgument* places)
        {
            places[1].ToJS(RegexReplacementCount());
        }

        private static void Replace(
            JSMarshalerArgument* places, Func<string, string, string, int, bool, string> replace)
        {
            try
            {
                places[2].ToManaged(out string pattern);
                places[3].ToManaged(out string input);
                places[4].ToManaged(out string replacement);
                places[5].ToManaged(out int options);
                places[6].ToManaged(out bool isGlobal);
                places[1].ToJS(replace(pattern, input, replacement, options, isGlobal));
            }
            catch (Exception exception)
            {
                places[0].ToJS(Describe(exception));
            }
        }

        /// <summary>
        /// Only the text of an exception reaches the page, which tells a lack of memory by its name. A text
        /// that found no room on its way in is null.
        /// </summary>
        private static Exception Describe(Exception exception)
        {
            if (!(exception is OutOfMemoryException || exception is ArgumentNullException)) return exception;
            // Otherwise the next run finds the memory full.
            GC.Collect();
            return new Exception("OutOfMemoryException");
        }
    }
}

namespace System.Runtime.InteropServices.JavaScript
{
    internal static class __GeneratedInitializer
    {
        private static bool isRegistered;

        private static void __Register_()
        {
            if (isRegistered) return;
            isRegistered = true;

            // Ignoring case, a pattern takes I for i in every culture but the Turkish ones, and the dotted
            // capital in every other that has a name.
            CultureInfo.CurrentCulture = new CultureInfo("en-US");

            var text = JSMarshalerType.String;
            var number = JSMarshalerType.Int32;
            var flag = JSMarshalerType.Boolean;
            Register("RegexMatches", JSMarshalerType.ArraySegment(number), text, text, number, flag);
            Register("RegexGroupNames", JSMarshalerType.Array(text));
            Register("RegexReplace", text, text, text, text, number, flag);
            Register("RegexListReplace", text, text, text, text, number, flag);
            Register("RegexReplacementCount", number);
        }

        private static void Register(string helper, params JSMarshalerType[] resultAndArguments)
        {
            JSFunctionBinding.BindManagedFunction(
                "[Sievelab]Sievelab.Helpers:" + helper, 1, resultAndArguments);
        }
    }
}
