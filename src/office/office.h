// What the system exchanges with office programs. Nothing here knows a table:
//
//     workbook.h   workbooks that it writes
//     sheet.h      the values of one that it reads
//     document.h   documents of the word processor, read, converted, printed and shown
//     mail.h       mails with files
#pragma once
