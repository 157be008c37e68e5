/*
 * Ties native objects to instances of Squirrel classes and moves values between the two. Each
 * instance carries a record with its type, its object and whether it owns that object; the
 * readers, the variable access and the release hook all work from this record. A native object is
 * converted along the chain of base types until it fits the class that is asked for. A base class
 * must be added before the classes derived from it, and the types must be forgotten while the
 * machine is still open.
 */
#include "script/binding.h"

#include "shell/numbers.h"

#include <unordered_map>

namespace {

/// What an instance of a bound class carries.
struct Instance {
    const ScriptType* type;
    void* object;  ///< null when it is gone
    // Release destroys the object only if this is set; otherwise its lifetime is the business of
    // whoever pushed it.
    bool owned;
};

int s_nBoundClass;  ///< its address marks the classes of this layer

std::unordered_map<std::type_index, const ScriptType*> s_Types;

// Null for other kinds of values, for classes without the mark, and for an instance that has no
// record yet. The machine looks for the mark along the base classes too, so a script class that
// extends a bound one passes.
Instance* FindInstance(HSQUIRRELVM machine, SQInteger index) {
    SQUserPointer instance = nullptr;
    if (sq_gettype(machine, index) != OT_INSTANCE) return nullptr;
    if (SQ_FAILED(sq_getinstanceup(machine, index, &instance, &s_nBoundClass))) return nullptr;
    return static_cast<Instance*>(instance);
}

// The machine calls this when it frees an instance. An object that was forgotten is null by now,
// and deleting null does nothing.
SQInteger Release(SQUserPointer pointer, SQInteger) {
    const auto* const instance = static_cast<Instance*>(pointer);
    if (instance && instance->owned) instance->type->destroy(instance->object);
    delete instance;
    return 1;
}

// The record goes to the heap and Release frees it. An older record would be overwritten and lost,
// so the instance must not have one.
void Attach(HSQUIRRELVM machine, SQInteger index, const Instance& instance) {
    sq_setinstanceup(machine, index, new Instance(instance));
    sq_setreleasehook(machine, index, Release);
}

// The view points into the machine's own string: copy it before that value leaves the stack. A
// value that is no string gives an empty view.
std::string_view GetText(HSQUIRRELVM machine, SQInteger index) {
    const SQChar* text = "";
    sq_getstring(machine, index, &text);
    return text;
}

/// The variable that place 2 of the stack names, and the object as the class that has it. Without one a null is thrown,
/// by which the machine knows that there is none.
struct VariableOfObject {
    explicit VariableOfObject(HSQUIRRELVM machine) {
        const Instance* const instance = FindInstance(machine, 1);
        if (!instance) return;
        object = instance->object;
        // The search begins at the instance's own type, so its variables hide those of the same
        // name in a base. The object is converted at each step, because the accessors cast it to
        // the very class that declares the variable.
        for (const ScriptType* type = instance->type; type; type = type->base) {
            const auto found = type->variables.find(GetText(machine, 2));
            if (found != type->variables.end()) {
                if (!object) throw ScriptError("This " + instance->type->name + " is gone");
                variable = &found->second;
                return;
            }
            if (object && type->toBase) object = type->toBase(object);
        }
    }

    const ScriptVariable* variable = nullptr;
    void* object = nullptr;
};

SQInteger ThrowUnknown(HSQUIRRELVM machine) {
    sq_pushnull(machine);
    return sq_throwobject(machine);
}

SQInteger GetVariable(HSQUIRRELVM machine) {
    const VariableOfObject found(machine);
    if (!found.variable) return ThrowUnknown(machine);
    found.variable->push(machine, found.object);
    return 1;
}

SQInteger SetVariable(HSQUIRRELVM machine) {
    const VariableOfObject found(machine);
    if (!found.variable) return ThrowUnknown(machine);
    // Place 3 holds the new value. If it can't be read, the throw comes before the assignment and
    // the member keeps its old value.
    found.variable->read(machine, 3, found.object);
    return 0;
}

[[noreturn]] void ThrowNotA(const char* kind, HSQUIRRELVM machine, SQInteger index) {
    const ScriptStack stack(machine);
    sq_typeof(machine, index);
    throw ScriptError(std::string(kind) + " expected, not a value of type '" + std::string(GetText(machine, -1)) + "'");
}

}  // namespace

std::int32_t ReadScriptInt(HSQUIRRELVM machine, SQInteger index) {
    SQInteger value = 0;
    const SQObjectType type = sq_gettype(machine, index);
    if (type == OT_FLOAT) return TruncateToInt32(ReadScriptFloat(machine, index));
    if (type == OT_BOOL) return ReadScriptBool(machine, index);
    if (SQ_FAILED(sq_getinteger(machine, index, &value))) ThrowNotA("A number", machine, index);
    // Where SQInteger has 64 bits, only the low 32 are kept: 4294967297 becomes 1.
    return static_cast<std::int32_t>(value);
}

float ReadScriptFloat(HSQUIRRELVM machine, SQInteger index) {
    SQFloat value = 0;
    // sq_getfloat refuses a bool, so true is turned into 1 and false into 0 here.
    if (sq_gettype(machine, index) == OT_BOOL) return ReadScriptBool(machine, index);
    if (SQ_FAILED(sq_getfloat(machine, index, &value))) ThrowNotA("A number", machine, index);
    return value;
}

// Takes a value of any type by the script's own idea of truth: null, false and zero are false, a
// table or an instance is true.
bool ReadScriptBool(HSQUIRRELVM machine, SQInteger index) {
    SQBool value = SQFalse;
    sq_tobool(machine, index, &value);
    return value != SQFalse;
}

// The machine pushes a converted value, so a number is accepted too: 5 gives "5". The text is
// copied before the stack is put back.
std::string ReadScriptText(HSQUIRRELVM machine, SQInteger index) {
    const ScriptStack stack(machine);
    if (SQ_FAILED(sq_tostring(machine, index))) ThrowNotA("A text", machine, index);
    return std::string(GetText(machine, -1));
}

void* ReadScriptObject(HSQUIRRELVM machine, SQInteger index, const ScriptType& type) {
    const Instance* const instance = FindInstance(machine, index);
    if (!instance) ThrowNotA(("An object of the class " + type.name).c_str(), machine, index);
    if (!instance->object) throw ScriptError("This " + instance->type->name + " is gone");
    void* object = instance->object;
    for (const ScriptType* own = instance->type; own; own = own->base) {
        // Comparing addresses is enough, as ScriptTypeOf keeps one ScriptType for each class. For
        // a Crate asked for as its base Box, the first round converts the pointer and the second
        // returns it.
        if (own == &type) return object;
        if (own->toBase) object = own->toBase(object);
    }
    throw ScriptError("A " + type.name + " expected, not a " + instance->type->name);
}

void PushScriptObject(HSQUIRRELVM machine, const ScriptType& type, void* object, bool owned) {
    sq_pushobject(machine, type.scriptClass);
    // This doesn't run the script constructor, which would make a second object. Removing the
    // class afterwards leaves just the instance on the stack.
    sq_createinstance(machine, -1);
    sq_remove(machine, -2);
    Attach(machine, -1, {&type, object, owned});
}

// Later use through this instance throws an error instead of reaching a dead object. Other
// instances pushed for the same object have their own records and must be forgotten too.
void ForgetScriptObject(HSQUIRRELVM machine, SQInteger index) {
    if (Instance* const instance = FindInstance(machine, index)) instance->object = nullptr;
}

const ScriptType* FindScriptType(std::type_index type) {
    const auto found = s_Types.find(type);
    return found != s_Types.end() ? found->second : nullptr;
}

void ForgetScriptTypes() {
    for (const auto& [index, type] : s_Types) {
        HSQOBJECT scriptClass = type->scriptClass;
        sq_release(GetScriptMachine(), &scriptClass);
    }
    s_Types.clear();
}

// Scripts resolve constants when they are compiled, so an enumeration must be bound before the
// scripts that use it.
void BindScriptEnumeration(std::string_view name, std::initializer_list<std::pair<std::string_view, int>> entries) {
    const HSQUIRRELVM machine = GetScriptMachine();
    const ScriptStack stack(machine);
    sq_pushconsttable(machine);
    PushScriptValue(machine, name);
    sq_newtable(machine);
    for (const auto& [entry, value] : entries) {
        PushScriptValue(machine, entry);
        PushScriptValue(machine, value);
        sq_newslot(machine, -3, SQFalse);
    }
    sq_newslot(machine, -3, SQFalse);
}

namespace binding {

SQInteger Guard(HSQUIRRELVM machine, NativeFunction function) {
    CountNativeCall(machine);
    try {
        return function(machine);
    } catch (const std::exception& error) {
        // The machine makes its own string of the message, so the exception may end here.
        return sq_throwerror(machine, error.what());
    }
}

void AddClass(ScriptType& type, std::type_index index) {
    const HSQUIRRELVM machine = GetScriptMachine();
    const ScriptStack stack(machine);
    sq_pushroottable(machine);
    PushScriptValue(machine, type.name);
    if (type.base) sq_pushobject(machine, type.base->scriptClass);
    // With a base, the class on top of the stack is taken as such and popped, which leaves the
    // name right below the new class for sq_newslot.
    sq_newclass(machine, type.base != nullptr);
    sq_settypetag(machine, -1, &s_nBoundClass);
    sq_getstackobj(machine, -1, &type.scriptClass);
    sq_addref(machine, &type.scriptClass);  // a script may use the name for something else
    sq_newslot(machine, -3, SQFalse);
    s_Types[index] = &type;

    // The machine turns to _get and _set only for names that the class itself lacks, so a function
    // hides a variable of the same name.
    AddFunction(
        &type, "_get", [](HSQUIRRELVM m) { return Guard(m, GetVariable); }, 1);
    AddFunction(
        &type, "_set", [](HSQUIRRELVM m) { return Guard(m, SetVariable); }, 2);
}

// Functions must be added before the first instance exists, since the machine then locks the
// class. A derived class copies its base's functions when it is made, so finish the base first.
void AddFunction(const ScriptType* owner, std::string_view name, NativeFunction function, SQInteger arguments) {
    const HSQUIRRELVM machine = GetScriptMachine();
    const ScriptStack stack(machine);
    if (owner)
        sq_pushobject(machine, owner->scriptClass);
    else
        sq_pushroottable(machine);
    PushScriptValue(machine, name);
    sq_newclosure(machine, function, 0);
    // A negative count means "at least", and the object or table of the call counts as one: 2
    // arguments give -3.
    sq_setparamscheck(machine, -(arguments + 1), nullptr);
    sq_setnativeclosurename(machine, -1, std::string(name).c_str());
    sq_newslot(machine, -3, SQFalse);
}

// Takes over the object in any case: it is either attached as owned or destroyed. A new instance
// has no record yet, nor has the copy that _cloned receives.
void SetObject(HSQUIRRELVM machine, const ScriptType& type, void* object) {
    // A script can call a constructor like any function: for an object that exists, or for something else.
    if (FindInstance(machine, 1) || sq_gettype(machine, 1) != OT_INSTANCE) {
        type.destroy(object);
        return;
    }
    Attach(machine, 1, {&type, object, true});
}

}  // namespace binding
