#include "foundation/formula/formula.h"

#include "foundation/files.h"
#include "foundation/rounding.h"

#include <atomic>
#include <charconv>
#include <cmath>
#include <cstring>
#include <numbers>
#include <vector>

namespace {

enum class Kind { Infix, Prefix, Postfix, Function, Constant };

// One symbol of the formulas. Higher precedence binds tighter.
struct FormulaOperator {
    const char *name;
    Kind kind;
    int precedence;
    double (*result)(double a, double b); // a is the only operand of prefix and postfix operators
    bool twofold = false;                 // after a value, the next row of the table is meant
};

struct FormulaToken {
    enum Type { Value, Open, Close, Operator, End, OpenCharacter, Unknown } type;
    double value = 0;
    const FormulaOperator *symbol = nullptr;
};

using Calculation = double (*)(double, double);

qint32 toBits(double x)
{
    const double rounded = roundHalfUp(x);
    if (!(std::abs(rounded) <= 2147483647))
        throw FormulaError::OutsideDomain;
    return qint32(rounded);
}

double nonNegative(double x)
{
    if (x < 0)
        throw FormulaError::OutsideDomain;
    return x;
}

double withinOne(double x)
{
    if (std::abs(x) > 1)
        throw FormulaError::OutsideDomain;
    return x;
}

double divisor(double x)
{
    if (x == 0)
        throw FormulaError::DivisionByZero;
    return x;
}

double factorial(double x, double)
{
    const double n = roundHalfUp(x);
    if (!(n >= 0 && n <= 170))
        throw FormulaError::OutsideDomain;
    double product = 1;
    for (int i = 2; i <= n; ++i)
        product *= i;
    return product;
}

double power(double a, double b)
{
    if (a < 0 && b != std::floor(b))
        throw FormulaError::OutsideDomain;
    return std::pow(a, b);
}

// A character constant holds its characters as the digits of a number to the base 256.
template <char (*Convert)(char)> double convertCase(double x, double)
{
    if (!std::isfinite(x))
        throw FormulaError::OutsideDomain;
    double converted = 0, place = 1;
    for (double rest = std::floor(std::abs(x)); rest >= 1; rest = std::floor(rest / 256), place *= 256)
        converted += place * quint8(Convert(char(quint8(std::fmod(rest, 256)))));
    return std::copysign(converted, x);
}

char toLower(char c)
{
    return c >= 'A' && c <= 'Z' ? char(c + 32) : c;
}

char toUpper(char c)
{
    return c >= 'a' && c <= 'z' ? char(c - 32) : c;
}

double nextRandom(double, double)
{
    static std::atomic<quint16> seed = 0;
    const quint16 next = quint16((seed + 1u) * 75u % 65537u - 1);
    seed = next;
    return next / 65536.0;
}

constexpr Calculation logicalNot = [](double x, double) -> double { return x == 0; };
constexpr Calculation logicalAnd = [](double a, double b) -> double { return a != 0 && b != 0; };
constexpr Calculation logicalOr = [](double a, double b) -> double { return a != 0 || b != 0; };
constexpr Calculation exclusiveOr = [](double a, double b) -> double { return (a != 0) != (b != 0); };
constexpr Calculation isTrue = [](double x, double) -> double { return x != 0; };
constexpr Calculation equal = [](double a, double b) -> double { return a == b; };
constexpr Calculation notEqual = [](double a, double b) -> double { return a != b; };
constexpr Calculation less = [](double a, double b) -> double { return a < b; };
constexpr Calculation greater = [](double a, double b) -> double { return a > b; };
constexpr Calculation atMost = [](double a, double b) -> double { return a <= b; };
constexpr Calculation atLeast = [](double a, double b) -> double { return a >= b; };
constexpr Calculation bitAnd = [](double a, double b) -> double { return toBits(a) & toBits(b); };
constexpr Calculation bitOr = [](double a, double b) -> double { return toBits(a) | toBits(b); };
constexpr Calculation bitExclusiveOr = [](double a, double b) -> double { return toBits(a) ^ toBits(b); };
constexpr Calculation bitNot = [](double x, double) -> double { return ~toBits(x); };
constexpr Calculation remainder = [](double a, double b) { return std::fmod(a, b); };
constexpr Calculation unchanged = [](double x, double) { return x; };
constexpr Calculation squareRoot = [](double x, double) { return std::sqrt(nonNegative(x)); };
constexpr Calculation sign = [](double x, double) -> double { return (x > 0) - (x < 0); };

// The first row whose name begins the text is taken, so "!=" stands before "!" and "exp" before "e".
constexpr FormulaOperator operators[] = {
    {"!<", Kind::Infix, 26, atLeast},
    {"!=", Kind::Infix, 24, notEqual},
    {"!>", Kind::Infix, 26, atMost},
    {"!", Kind::Prefix, 36, logicalNot, true},
    {"!", Kind::Postfix, 38, factorial},
    {"%", Kind::Infix, 32, remainder},
    {"&&", Kind::Infix, 16, logicalAnd},
    {"&", Kind::Infix, 22, bitAnd},
    {"**", Kind::Infix, 34, power},
    {"*", Kind::Infix, 32, [](double a, double b) { return a * b; }},
    {"+", Kind::Prefix, 36, unchanged, true},
    {"+", Kind::Infix, 30, [](double a, double b) { return a + b; }},
    {"-", Kind::Prefix, 36, [](double x, double) { return -x; }, true},
    {"-", Kind::Infix, 30, [](double a, double b) { return a - b; }},
    {"/", Kind::Infix, 32, [](double a, double b) { return a / divisor(b); }},
    {"<<", Kind::Infix, 28, [](double a, double b) { return a * b * b; }},
    {"<=", Kind::Infix, 26, atMost},
    {"<>", Kind::Infix, 24, notEqual},
    {"<", Kind::Infix, 26, less},
    {"=<", Kind::Infix, 26, atMost},
    {"==", Kind::Infix, 24, equal},
    {"=>", Kind::Infix, 26, atLeast},
    {"=", Kind::Infix, 24, equal},
    {"><", Kind::Infix, 24, notEqual},
    {">=", Kind::Infix, 26, atLeast},
    {">>", Kind::Infix, 28, [](double a, double b) { return a / (b * b); }},
    {">", Kind::Infix, 26, greater},
    {"?", Kind::Postfix, 8, isTrue},
    {"\\", Kind::Infix, 32, [](double a, double b) { return std::floor(a / divisor(b)); }},
    {"^^", Kind::Infix, 14, exclusiveOr},
    {"^", Kind::Infix, 34, power},
    {"||", Kind::Infix, 12, logicalOr},
    {"|", Kind::Infix, 18, bitOr},
    {"~", Kind::Prefix, 36, bitNot},
    {":", Kind::Infix, 40, [](double a, double b) { return a * 60 + b; }},
    {",", Kind::Postfix, 2, unchanged},
    {"abs", Kind::Prefix, 38, [](double x, double) { return std::abs(x); }},
    {"acos", Kind::Prefix, 38, [](double x, double) { return std::acos(withinOne(x)); }},
    {"and", Kind::Infix, 16, logicalAnd},
    {"asin", Kind::Prefix, 38, [](double x, double) { return std::asin(withinOne(x)); }},
    {"atan", Kind::Prefix, 38, [](double x, double) { return std::atan(x); }},
    {"band", Kind::Infix, 22, bitAnd},
    {"beor", Kind::Infix, 20, bitExclusiveOr},
    {"blog", Kind::Prefix, 38, [](double x, double) { return std::log2(nonNegative(x)); }},
    {"bnot", Kind::Prefix, 36, bitNot},
    {"bool", Kind::Prefix, 38, isTrue},
    {"bor", Kind::Infix, 18, bitOr},
    {"bxor", Kind::Infix, 20, bitExclusiveOr},
    {"ceil", Kind::Prefix, 38, [](double x, double) { return std::ceil(x); }},
    {"cosh", Kind::Prefix, 38, [](double x, double) { return std::cosh(x); }},
    {"cos", Kind::Prefix, 38, [](double x, double) { return std::cos(x); }},
    {"ctof", Kind::Prefix, 38, [](double x, double) { return x * 1.8 + 32; }},
    {"deg", Kind::Postfix, 40, [](double x, double) { return x / 180 * std::numbers::pi; }},
    {"eor", Kind::Infix, 14, exclusiveOr},
    {"exp", Kind::Prefix, 38, [](double x, double) { return std::exp(x); }},
    {"e", Kind::Constant, 42, [](double, double) { return std::numbers::e; }},
    {"fact", Kind::Prefix, 38, factorial},
    {"floor", Kind::Prefix, 38, [](double x, double) { return std::floor(x); }},
    {"ftoc", Kind::Prefix, 38, [](double x, double) { return (x - 32) / 1.8; }},
    {"int", Kind::Prefix, 38, [](double x, double) { return roundHalfUp(x); }},
    {"ln", Kind::Prefix, 38, [](double x, double) { return std::log(x); }},
    {"lcase", Kind::Prefix, 38, convertCase<toLower>},
    {"logn", Kind::Infix, 34, [](double a, double b) { return std::log(nonNegative(b)) / std::log(nonNegative(a)); }},
    {"log", Kind::Prefix, 38, [](double x, double) { return std::log10(x); }},
    {"max", Kind::Infix, 10, [](double a, double b) { return a > b ? a : b; }},
    {"min", Kind::Infix, 10, [](double a, double b) { return a < b ? a : b; }},
    {"mod", Kind::Infix, 32, remainder},
    {"not", Kind::Prefix, 36, logicalNot},
    {"or", Kind::Infix, 12, logicalOr},
    {"pi", Kind::Constant, 42, [](double, double) { return std::numbers::pi; }},
    {"rad", Kind::Postfix, 40, [](double x, double) { return x / std::numbers::pi * 180; }},
    {"rnd", Kind::Function, 42, nextRandom},
    {"root", Kind::Infix, 34, [](double a, double b) { return power(b, 1 / divisor(a)); }},
    {"sgn", Kind::Prefix, 38, sign},
    {"sign", Kind::Prefix, 38, sign},
    {"sinh", Kind::Prefix, 38, [](double x, double) { return std::sinh(x); }},
    {"sin", Kind::Prefix, 38, [](double x, double) { return std::sin(x); }},
    {"sqrt", Kind::Prefix, 38, squareRoot},
    {"sqr", Kind::Prefix, 38, squareRoot},
    {"tanh", Kind::Prefix, 38, [](double x, double) { return std::tanh(x); }},
    {"tan", Kind::Prefix, 38, [](double x, double) { return std::tan(x); }},
    {"ucase", Kind::Prefix, 38, convertCase<toUpper>},
    {"xor", Kind::Infix, 14, exclusiveOr},
};

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isLetter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

// Takes a formula apart. The text must end with a zero byte.
class Reader {
public:
    explicit Reader(const char *text)
        : at(text)
    {
    }

    FormulaToken FormulaNextToken()
    {
        while (*at == ' ' || (*at >= '\t' && *at <= '\r'))
            ++at;
        switch (*at) {
        case '\0': return {FormulaToken::End};
        case '(': ++at; return {FormulaToken::Open};
        case ')': ++at; return {FormulaToken::Close};
        case '$': return FormulaReadBaseNumber(16);
        case '@': return FormulaReadBaseNumber(8);
        case '#': return FormulaReadBaseNumber(2);
        case '\'': return readCharacters();
        }
        if (isDigit(*at) || *at == '.')
            return readNumber();
        for (const FormulaOperator &symbol : operators) {
            const std::size_t length = std::strlen(symbol.name);
            if (std::strncmp(at, symbol.name, length) != 0)
                continue;
            at += length;
            if (symbol.kind == Kind::Constant || symbol.kind == Kind::Function)
                return {FormulaToken::Value, symbol.result(0, 0)};
            return {FormulaToken::Operator, 0, &symbol};
        }
        return {FormulaToken::Unknown};
    }

private:
    void skipDigits()
    {
        while (isDigit(*at))
            ++at;
    }

    FormulaToken readNumber()
    {
        const char *start = at;
        skipDigits();
        if (*at == '.') {
            ++at;
            skipDigits();
        }
        if (at - start == 1 && *start == '.')
            return {FormulaToken::Unknown};
        if (*at == 'e' || *at == 'E') {
            const char *exponent = at + 1;
            if (*exponent == '+' || *exponent == '-')
                ++exponent;
            if (isDigit(*exponent)) {
                at = exponent;
                skipDigits();
            }
        }
        FormulaToken token{FormulaToken::Value};
        if (std::from_chars(start, at, token.value).ec == std::errc::result_out_of_range)
            throw FormulaError::OutsideDomain;
        return token;
    }

    FormulaToken FormulaReadBaseNumber(int base)
    {
        FormulaToken token{FormulaToken::Unknown};
        const auto readDigits = [&](auto use) {
            for (;; ++at) {
                const int digit = isDigit(*at) ? *at - '0' : isLetter(*at) && *at != '_' ? (*at | 32) - 'a' + 10 : base;
                if (digit >= base)
                    return;
                use(digit);
                token.type = FormulaToken::Value;
            }
        };
        ++at;
        readDigits([&](int digit) { token.value = token.value * base + digit; });
        if (*at == '.') {
            ++at;
            double place = 1;
            readDigits([&](int digit) { token.value += digit * (place /= base); });
        }
        return token;
    }

    FormulaToken readCharacters()
    {
        FormulaToken token{FormulaToken::Value};
        ++at;
        do { // the first character counts even when it is an apostrophe
            if (!*at)
                return {FormulaToken::OpenCharacter};
            token.value = token.value * 256 + quint8(*at++);
        } while (*at != '\'');
        ++at;
        return token;
    }

    const char *at;
};

// Works a formula out while reading it. Errors are thrown as FormulaError.
class Parser {
public:
    double evaluate(const char *text)
    {
        Reader reader(text);
        bool valueExpected = true;
        for (;;) {
            const FormulaToken token = reader.FormulaNextToken();
            if (token.type == FormulaToken::OpenCharacter)
                throw FormulaError::CharacterNotClosed;
            if (token.type == FormulaToken::Unknown)
                throw FormulaError::UnknownSymbol;
            if (valueExpected)
                valueExpected = !takeValue(token);
            else if (token.type == FormulaToken::End)
                return finish();
            else
                valueExpected = takeOperator(token);
        }
    }

private:
    static constexpr const FormulaOperator *bracket = nullptr;

    // False when a value is still to come.
    bool takeValue(const FormulaToken &token)
    {
        switch (token.type) {
        case FormulaToken::Value:
            if (values.size() == 31)
                throw FormulaError::TooManyValues;
            values.push_back(token.value);
            return true;
        case FormulaToken::Open: wait(bracket); return false;
        case FormulaToken::Operator:
            if (token.symbol->kind != Kind::Prefix)
                throw FormulaError::UnexpectedOperator;
            wait(token.symbol);
            return false;
        default: throw FormulaError::UnexpectedValue;
        }
    }

    // True when a value must follow.
    bool takeOperator(const FormulaToken &token)
    {
        if (token.type == FormulaToken::Close) {
            applyWaiting(0);
            if (waiting.empty())
                throw FormulaError::BracketNotOpened;
            waiting.pop_back();
            return false;
        }
        if (token.type != FormulaToken::Operator)
            throw FormulaError::UnexpectedValue;
        const FormulaOperator *symbol = token.symbol->twofold ? token.symbol + 1 : token.symbol;
        if (symbol->kind == Kind::Prefix)
            throw FormulaError::UnexpectedOperator;
        applyWaiting(symbol->precedence);
        if (symbol->kind == Kind::Postfix) {
            apply(*symbol);
            return false;
        }
        wait(symbol);
        return true;
    }

    double finish()
    {
        applyWaiting(0);
        if (!waiting.empty())
            throw FormulaError::BracketNotClosed;
        if (values.size() != 1)
            throw FormulaError::MissingOperand;
        if (!std::isfinite(values.front()))
            throw FormulaError::OutsideDomain;
        return values.front();
    }

    void wait(const FormulaOperator *symbol)
    {
        if (waiting.size() == 29)
            throw FormulaError::TooManyOperators;
        waiting.push_back(symbol);
    }

    // Applies the operators since the last open bracket that bind at least as tight.
    void applyWaiting(int precedence)
    {
        while (!waiting.empty() && waiting.back() != bracket && waiting.back()->precedence >= precedence) {
            const FormulaOperator &symbol = *waiting.back();
            waiting.pop_back();
            apply(symbol);
        }
    }

    void apply(const FormulaOperator &symbol)
    {
        const std::size_t operands = symbol.kind == Kind::Infix ? 2 : 1;
        if (values.size() < operands)
            throw FormulaError::MissingOperand;
        const double last = values.back();
        if (operands == 2)
            values.pop_back();
        values.back() = symbol.result(values.back(), last);
    }

    std::vector<double> values;
    std::vector<const FormulaOperator *> waiting;
};

} // namespace

FormulaResult FormulaParse(const QByteArray &text)
{
    try {
        return {Parser().evaluate(text.constData())};
    } catch (FormulaError error) {
        return {0, error};
    }
}

FormulaResult formulaResultOf(const QString &text)
{
    return FormulaParse(toWindows1250(text).replace(',', '.'));
}
