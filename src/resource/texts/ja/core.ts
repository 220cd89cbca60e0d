export default {
  colon: '：',
  encryptionFailed: '暗号化に失敗しました。サポートへご連絡ください',
  pictureUnusable: 'ブラウザでこの画像を処理できません。小さめの JPG か PNG を選んでください',
  linkOpensInShopOnly: 'このリンクは店内のWi-Fiにつながったスマホでしか開けません',
  codeOpensHereOnly:
    'お客様のスマホでは、まだこの店のリンクを開けません。サーバーがこのパソコンでしか応答しないためです。設定した人が npm start -- --open で起動すると開けます',
  saveSuccess: '保存しました',
  syncData: 'データを同期中',
  syncFinish: '同期完了',
  printConfigPrinterDataMissing: 'プリンターの情報がないため、印刷設定を作成できません',
  cloudScannerCannotGeneratePrintConfig: 'クラウドスキャナーには印刷設定を作成できません',
  printConfigUnknownConnectType: 'プリンターの接続方法が不明です',
  cloudBoxCodeMissingCannotGeneratePrintConfig:
    'クラウドボックスの番号がないため、印刷設定を作成できません',
  cloudBoxPrinterTypeMissingCannotGeneratePrintConfig:
    'クラウドボックスのプリンター機種が不明なため、印刷設定を作成できません',
  bluetoothMacMissingCannotGeneratePrintConfig:
    'Bluetoothプリンターのアドレスがないため、印刷設定を作成できません',
  printSceneBill: 'レシート',
  printSceneBarcode: 'ラベル',
  printSceneBox: '梱包明細',
  printSceneExpress: '送り状',
  saveAnother: '別に保存する場合は、もう一度確定してください',
  savedBefore: '前回送信した内容は保存されています。ご確認ください',
  savedAndTakenBack:
    '前回送信した内容は保存された後、取り消されています。それでも保存する場合は、もう一度確定してください',
  savedAndChanged: '前回送信した内容は保存された後、変更されています。ご確認ください',
  savedNotCorrected: '保存されていますが、その後の変更は保存されていません：',
  saveUnclear:
    'サーバーから応答がなく、保存済みの可能性があります。もう一度お試しください。同じ内容は一度しか保存されません',
};
