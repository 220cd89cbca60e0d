export default {
  colon: ': ',
  encryptionFailed: 'Encryption failed. Please contact support.',
  pictureUnusable: "The browser can't use this picture. Please choose a smaller JPG or PNG one.",
  linkOpensInShopOnly: "This link only opens on phones in the shop's own Wi-Fi",
  codeOpensHereOnly:
    'Customers’ phones can’t open this shop’s links yet: its server answers on this computer only. Whoever set it up can start it with npm start -- --open',
  saveSuccess: 'Saved',
  syncData: 'Synchronising',
  syncFinish: 'Synchronised',
  printConfigPrinterDataMissing: 'Nothing is known of this printer, so it can’t be set up',
  cloudScannerCannotGeneratePrintConfig: 'A cloud scanner can’t be set up for printing',
  printConfigUnknownConnectType: 'Unknown kind of printer connection',
  cloudBoxCodeMissingCannotGeneratePrintConfig:
    'The printer box has no code, so it can’t be set up',
  cloudBoxPrinterTypeMissingCannotGeneratePrintConfig:
    'The model of the printer box is unknown, so it can’t be set up',
  bluetoothMacMissingCannotGeneratePrintConfig:
    'The Bluetooth printer has no address, so it can’t be set up',
  printSceneBill: 'Receipts',
  printSceneBarcode: 'Labels',
  printSceneBox: 'Packing lists',
  printSceneExpress: 'Waybills',
  saveAnother: 'If you mean another one, confirm again.',
  savedBefore: 'What you sent before has been saved. Please check it.',
  savedAndTakenBack:
    'What you sent before was saved, and cancelled, taken back or stopped since. If you still mean it, confirm again.',
  savedAndChanged:
    'What you sent before has been saved, and somebody has changed it since. Please check it.',
  savedNotCorrected: 'This has been saved, but not what you changed afterwards:',
  saveUnclear:
    'The server hasn’t answered, so this may have been saved. Try again to make sure: the same is saved only once.',
};
