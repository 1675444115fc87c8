#!/usr/bin/python3
"""life.py BUILD: a company's life in the real programs, by keyboard, from its first filing to its second and back.
The figures are checked in the table files, as another program reads them."""

import datetime
import pathlib
import re
import shutil
import sys
import tempfile
from decimal import Decimal

from dbfread import DBF

sys.dont_write_bytecode = True
from desktop import Desktop, until

MAIN = "Modulo de Captura de Datos"
FIRST, SECOND = datetime.date(2026, 9, 30), datetime.date(2026, 12, 31)
PREMIUMS = {7: 90000000, 8: 85000000, 9: 95000000}  # by month


def rows(folder, table, **wanted):
    file = next(path for path in folder.iterdir() if path.name.upper() == table + ".DBF")
    found = DBF(file, lowernames=True, encoding="cp1252")
    return [row for row in found if all(row[field] == value for field, value in wanted.items())]


def figure(folder, table, field, **wanted):
    (row,) = rows(folder, table, **wanted)
    return Decimal(str(row[field] or 0))


def expect(what, found, wanted):
    assert found == wanted, f"{what}: {found}, not {wanted}"


def set_up(desktop, build, folder):
    shutil.copytree(build / "delivered", folder)
    with desktop.program(build / "dbsetup", folder, "Iniciar instalación"):
        desktop.box("{Tab Down Down Tab}300926\n")
        desktop.type("{Escape}")
    expect("filings", [(row["empcod"], row["impfecinf"]) for row in rows(folder, "PARAME")], [("0002", FIRST)])


def enter_company(desktop, folder):
    with desktop.window("{alt+c d}", "Datos de la Empresa", leave=""):
        desktop.type("12\nRambla 100\n\nVelmo\n\nVD\n\n\n\n\n1\t010120\n")
        desktop.go("{Escape}", "")
        desktop.type("\n")
    expect("branches", [row["parramsec"] for row in rows(folder, "RAMASAUT")], [1])


def enter_rate(desktop, folder):
    with desktop.window("{alt+t t}", "Tipos de Cambio"):
        desktop.type("US\n290926\n40,5\nS\n")


def enter_balance(desktop, folder):
    with desktop.window("{alt+c b}", "Balance Analitico"):
        desktop.type("{alt+a Escape}caja{alt}\n")  # menus that are left keep no keys
        with desktop.window("{alt+d}", "Detalle por Moneda", leave=""):
            with desktop.window("{alt+n}", "Detalle por Moneda"):
                desktop.type("US\n290926\n1000\nVD\n\n59500\n")
            desktop.go("{Escape}", "Pedido de Confirmación")
            desktop.type("{alt+s}")
        desktop.type("coaseguros recibidos\n")
        with desktop.window("{alt+d}", "Cta. Cte. Coaseguros", leave=""):
            with desktop.window("{alt+n}", "Cta. Cte. Coaseguros"):
                desktop.type("\n\n0012\nVD\n\n\n\n30000\n-9000\nGastos\n-1000\n")
            desktop.go("{Escape}", "Pedido de Confirmación")
            desktop.type("{alt+s}")
        desktop.type("capital integrado\n120000\n{alt+t}")
    for code, amount in ("1.1.1.", 100000), ("1.3.2.", 20000), ("1.", 120000), ("3.", 120000):
        expect(code, figure(folder, "BALANCE", "impperact", impctacod=code), amount)


def enter_months(desktop, folder):
    with desktop.window("{alt+c c d}", "Cuadro I.3.i)"):
        for month, premiums in PREMIUMS.items():
            desktop.type(f"{month}\n2026\n{premiums}\n")
    with desktop.window("{alt+c c s}", "Cuadro I.4.i)"):
        for month in PREMIUMS:
            desktop.type(f"{month}\t2026\t1000000\t0\t0\t0\t")
    expect("premiums", {row["solvprimes"]: row["solvpripri"] for row in rows(folder, "SOLVPRI1")}, PREMIUMS)


def validate(desktop, folder):
    desktop.box("{alt+v v}", "Validacion", "{Escape}")
    expect("findings", rows(folder, "ERRORES"), [])


def compute_minimum_capital(desktop, folder):
    """Nothing is ceded, and the premiums lie below ten times the basic capital: 18 % of them, at today's value."""
    desktop.box("{alt+c c m}")
    index = {month: figure(folder, "COEFICIE", "coefval", coefanio=2026, coefmes=month, coeftpo=4) for month in PREMIUMS}
    premiums = sum(round(amount * round(index[9] / index[month], 6), 2) for month, amount in PREMIUMS.items())
    expect("minimum capital", figure(folder, "CAPMIN", "cmicapmin"), round(premiums * 18 / 100, 2))


def print_assets(desktop, file):
    with desktop.window("{alt+r Down Down Return}", "Activo"):
        with desktop.window("{alt+g}", "Guardar como PDF", leave="\n"):
            desktop.type("{ctrl+a}" + str(file))
    text = desktop.run("pdftotext", "-layout", str(file), "-")
    assert re.search(r"TOTAL.*ACTIVO +120\.000", text), text


def back_up(desktop, copy):
    copy.mkdir()
    with desktop.window("{alt+u Down Return}", "Seleccione un destino", leave=""):
        desktop.go(f"{copy}\n", "Copiando archivos")  # the minimum capital, computed again
        desktop.go("\n", "Copiando archivos")
        desktop.type("\n")
    expect("assets in the copy", figure(copy, "BALANCE", "impperact", impctacod="1."), 120000)


def restore(desktop, folder, copy):
    with desktop.window("{alt+u Down Down Return}", MAIN, leave="\n"):
        desktop.go("\n", "Pedido de Confirmación")
        desktop.go("{alt+s}", "Seleccione el origen")
        desktop.go(f"{copy}\n", "Restaurar")
        desktop.go("300926\n", MAIN)
    for table in "PARAME", "BALANCE", "CCTECO", "CCTECO1", "SOLVPRI1":
        expect(table, rows(folder, table), rows(copy, table))
    expect("the date in force", rows(folder, "PARAME")[-1]["impfecinf"], FIRST)


def change_period(desktop, folder):
    with desktop.window("{alt+p c}", "Cambio de Período"):
        desktop.box("{alt+b}", "Pedido de Confirmación", "{alt+s}")
    expect("the date in force", rows(folder, "PARAME")[-1]["impfecinf"], SECOND)
    expect("earlier assets", figure(folder, "BALANCE", "impperant", impctacod="1.", impfecinf=SECOND), 120000)
    expect("opening balance", figure(folder, "CCTECO", "cccosdo", impfecinf=SECOND), 20000)
    dollar = figure(folder, "TIPOCAMB", "tipcamimp", monid="US", tipcamfec=SECOND)
    expect("cash", figure(folder, "BALANCE", "impdetcal", impctacod="1.1.1.", impfecinf=SECOND), 59500 + 1000 * dollar)


def read_findings(desktop):
    """The new balance lacks the amounts of its details. Each time the list closes, the main window has the keyboard."""
    for _ in range(5):
        desktop.box("{alt+v v}", "Errores de Validación", "{Escape}")


def lose_display(desktop, build, folder):
    """The display goes away while one amount waits in the balance and another is still being typed."""
    program = desktop.launch(build / "udovant", folder, MAIN)
    desktop.go("{alt+c b}", "Balance Analitico")
    desktop.type("caja\n777\ncapital integrado\n888")
    desktop.active()
    desktop.server.terminate()
    until("the program's end", lambda: program.poll() is not None)
    amounts = {row["impperact"] for row in rows(folder, "BALANCE", impfecinf=FIRST)}
    expect("amounts that were lost", {777, 888} - amounts, set())


def live(desktop, build, scratch):
    folder = scratch / "books"
    set_up(desktop, build, folder)
    with desktop.program(build / "udovant", folder, MAIN):
        enter_company(desktop, folder)
        enter_rate(desktop, folder)
        enter_balance(desktop, folder)
        enter_months(desktop, folder)
        validate(desktop, folder)
        compute_minimum_capital(desktop, folder)
        print_assets(desktop, scratch / "assets.pdf")
        back_up(desktop, scratch / "copy")
        change_period(desktop, folder)
        read_findings(desktop)
        restore(desktop, folder, scratch / "copy")
        print_assets(desktop, scratch / "restored.pdf")
        desktop.type("{alt+f x}")
    lose_display(desktop, build, folder)


def main():
    build = pathlib.Path(sys.argv[1]).resolve()
    with tempfile.TemporaryDirectory() as name, Desktop(pathlib.Path(name)) as desktop:
        try:
            live(desktop, build, pathlib.Path(name))
        except AssertionError:
            desktop.picture(build / "life.png")
            print(f"The screen at that moment: {build / 'life.png'}")
            raise


main()
