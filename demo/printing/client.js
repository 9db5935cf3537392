/* The client of the print service, as the page that prints loads it. `service` is put before it when it is served. */
/* global service */
;(() => {
  const origin = new URL(document.currentScript.src).origin
  let task

  /** Waits for the answer, so that a print fails when the service has gone. */
  function tell(path, what) {
    const request = new XMLHttpRequest()
    request.open('POST', origin + path, false)
    request.send(JSON.stringify(what))
    if (request.status !== 200) throw new Error(`The print service answered ${request.status}`)
  }

  /** Printers come and go while the page is open. */
  function printers() {
    const request = new XMLHttpRequest()
    request.open('GET', origin + '/printers', false)
    request.send()
    return JSON.parse(request.responseText)
  }

  function begin(title) {
    task = { title, printer: 0, orientation: 0, width: 2100, height: 2970, pages: [[]] }
    begin.style = {}
  }
  const add = (item) => {
    task.pages.at(-1).push({ style: { ...begin.style }, ...item })
  }
  /** A page that holds nothing yet is the new one. */
  const turn = () => {
    if (task.pages.at(-1).length) task.pages.push([])
  }

  const client = {
    GET_PRINTER_COUNT: () => printers().length,
    GET_PRINTER_NAME: (index) => printers()[index],
    PRINT_INIT: begin,
    PRINT_INITA: (top, left, width, height, title) => begin(title),
    SET_PRINTER_INDEX: (index) => {
      task.printer = Number(index)
    },
    SET_PRINT_PAGESIZE: (orientation, width, height = 0) => {
      Object.assign(task, { orientation, width, height })
    },
    NEWPAGE: turn,
    NEWPAGEA: turn,
    SET_PRINT_STYLE: (name, value) => {
      begin.style[name] = value
    },
    SET_PRINT_STYLEA: (item, name, value) => {
      task.pages.at(-1).at(item ? item - 1 : -1).style[name] = value
    },
    ADD_PRINT_TEXT: (top, left, width, height, text) => add({ kind: 'text', top, left, width, height, text }),
    ADD_PRINT_HTM: (top, left, width, height, text) => add({ kind: 'html', top, left, width, height, text }),
    ADD_PRINT_BARCODE: (top, left, width, height, type, text) => add({ kind: type, top, left, width, height, text }),
    PRINT() {
      if (task.printer >= printers().length) return false
      tell('/jobs', task)
      return true
    },
    WRITE_PORT_DATA: (port, data) => tell('/ports', { port, bytes: [...data].map((one) => one.charCodeAt(0)) }),
  }
  window.CLODOP = { CVERSION: service.version }
  window.getCLodop = () => client
})()
