export default {
  colon: ': ',
  encryptionFailed: 'Error de cifrado. Contacte con soporte',
  pictureUnusable: 'El navegador no puede usar esta imagen. Elija un JPG o PNG más pequeño.',
  linkOpensInShopOnly: 'Este enlace solo se abre en teléfonos conectados a la Wi-Fi de la tienda',
  codeOpensHereOnly:
    'Los teléfonos de los clientes aún no pueden abrir los enlaces de la tienda: su servidor solo responde en este equipo. Quien lo instaló puede iniciarlo con npm start -- --open',
  saveSuccess: 'Guardado',
  syncData: 'Sincronizando',
  syncFinish: 'Sincronizado',
  printConfigPrinterDataMissing: 'No hay datos de la impresora y no se puede configurar',
  cloudScannerCannotGeneratePrintConfig:
    'Un escáner en la nube no se puede configurar para imprimir',
  printConfigUnknownConnectType: 'Tipo de conexión de impresora desconocido',
  cloudBoxCodeMissingCannotGeneratePrintConfig:
    'La caja en la nube no tiene código y no se puede configurar',
  cloudBoxPrinterTypeMissingCannotGeneratePrintConfig:
    'Se desconoce el modelo de impresora de la caja en la nube y no se puede configurar',
  bluetoothMacMissingCannotGeneratePrintConfig:
    'La impresora Bluetooth no tiene dirección y no se puede configurar',
  printSceneBill: 'Tickets',
  printSceneBarcode: 'Etiquetas',
  printSceneBox: 'Listas de embalaje',
  printSceneExpress: 'Guías de envío',
  saveAnother: 'Si se trata de otro, confirme de nuevo.',
  savedBefore: 'Lo que envió antes ya está guardado. Compruébelo.',
  savedAndTakenBack:
    'Lo que envió antes se guardó y después fue anulado o revertido. Si aún lo quiere, confirme de nuevo.',
  savedAndChanged:
    'Lo que envió antes ya está guardado y después alguien lo ha cambiado. Compruébelo.',
  savedNotCorrected: 'Ya está guardado, pero no lo que cambió después:',
  saveUnclear:
    'El servidor no ha respondido, así que quizá ya esté guardado. Inténtelo otra vez para asegurarse: lo mismo solo se guarda una vez.',
};
