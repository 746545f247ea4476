"""Shows links, JSON and objects in a debugger: gdb -x tools/gdb.py --args build-debug/vantor ..."""
import gdb


def call(expression, *values):
    """Asks the stopped program."""
    for index, value in enumerate(values):
        gdb.set_convenience_variable(f"value{index}", value)
    return gdb.parse_and_eval(expression)


class LinkPrinter:
    """A `Ref`: the target, or that it is empty."""

    def __init__(self, link):
        self.link = link

    def to_string(self):
        anchor = self.link["anchor"]
        if not anchor or not anchor["target"]:
            return "empty"
        target = self.link["pointer"]
        return f"{target.dynamic_type.target()} at {int(target):#x}"

    def children(self):
        if self.link["anchor"] and self.link["anchor"]["target"]:
            yield "target", self.link["pointer"].cast(self.link["pointer"].dynamic_type).dereference()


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


gdb.pretty_printers.append(printer_for)
Path()
