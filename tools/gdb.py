"""Shows links, JSON and objects in a debugger: gdb -x tools/gdb.py --args build-debug/vantor ..."""
import gdb


def call(expression, *values):
    """Asks the stopped program."""
    for index, value in enumerate(values):
        gdb.set_convenience_variable(f"value{index}", value)
    return gdb.parse_and_eval(expression)


class LinkPrinter:
    """A `Ref`: the target's type and its object's name, or that it is empty. The targets lead on to the whole scene, so
    their fields only show when asked for: print *link.pointer"""

    def __init__(self, link):
        self.link = link

    def to_string(self):
        anchor = self.link["anchor"]
        if not anchor or not anchor["target"]:
            return "empty"
        target = self.link["pointer"]
        target = target.cast(target.dynamic_type).dereference()
        try:
            owner = target if target.type.name == "SceneObject" else target["object"]["pointer"]
            return f"{target.type} of {owner['name'].format_string()}"
        except gdb.error:
            return f"{target.type}"


class JsonPrinter:
    def __init__(self, json):
        self.json = json

    def to_string(self):
        return call("(*$value0).Text(Json::Layout::Compact)", self.json.address)


class Path(gdb.Function):
    """$path(object): its names from the scene's root, as in: print $path(this->object)"""

    def __init__(self):
        super().__init__("path")

    def invoke(self, target):
        if target.type.strip_typedefs().code != gdb.TYPE_CODE_PTR:
            target = target["pointer"]
        return call("((SceneObject*)$value0)->Path()", target)


def printer_for(value):
    name = str(value.type.strip_typedefs().unqualified())
    if name.startswith("Ref<"):
        return LinkPrinter(value)
    if name == "Json":
        return JsonPrinter(value)
    return None


gdb.execute("set print object on")
gdb.pretty_printers.append(printer_for)
Path()
