#!/usr/bin/python3
"""life.py BUILD: a company's life in the real programs, by keyboard, from its first filing to its second.
The figures are checked in the table files, as another program reads them."""

import datetime
import pathlib
import shutil
import sys
import tempfile
from decimal import Decimal

from dbfread import DBF

sys.dont_write_bytecode = True
from desktop import Desktop, until

MAIN = "Modulo de Captura de Datos"
FIRST, SECOND = datetime.date(2026, 9, 30), datetime.date(2026, 12, 31)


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
        desktop.type("12\nRambla 100\n\nVelmo\n\nVD\n\n\n\n\n1{Tab}010120\n")
        desktop.go("{Escape}", "")
        desktop.type("\n")
    expect("branches", [row["parramsec"] for row in rows(folder, "RAMASAUT")], [1])


def enter_rate(desktop, folder):
    with desktop.window("{alt+t t}", "Tipos de Cambio"):
        desktop.type("US\n290926\n40,5\nS\n")


def enter_balance(desktop, folder):
    with desktop.window("{alt+c b}", "Balance Analitico"):
        desktop.type("caja\n")
        with desktop.window("{alt+d}", "Detalle por Moneda", leave=""):
            with desktop.window("{alt+n}", "Detalle por Moneda"):
                desktop.type("US\n290926\n1000\nVD\n\n59500\n")
            desktop.go("{Escape}", "Pedido de Confirmación")
            desktop.type("{alt+s}")
        desktop.type("coaseguros recibidos\n")
        with desktop.window("{alt+d}", "Cta. Cte. Coaseguros", leave=""):
            with desktop.window("{alt+n}", "Cta. Cte. Coaseguros"):
                desktop.type("\n\n0012\nVD\n\n\n\n30000\n-9000\nGastos{Tab}-1000\n")
            desktop.go("{Escape}", "Pedido de Confirmación")
            desktop.type("{alt+s}")
        desktop.type("capital integrado\n120000\n{alt+t}")
        desktop.picture("/tmp/lead/a.png")
    for code, amount in ("1.1.1.", 100000), ("1.3.2.", 20000), ("1.", 120000), ("3.", 120000):
        expect(code, figure(folder, "BALANCE", "impperact", impctacod=code), amount)


def live(desktop, build, scratch):
    folder = scratch / "books"
    set_up(desktop, build, folder)
    with desktop.program(build / "udovant", folder, MAIN):
        enter_company(desktop, folder)
        enter_rate(desktop, folder)
        enter_balance(desktop, folder)
        desktop.type("{alt+f x}")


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
