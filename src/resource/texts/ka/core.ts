export default {
  colon: ': ',
  encryptionFailed: 'დაშიფვრის შეცდომა, მიმართეთ მხარდაჭერას',
  pictureUnusable: 'ბრაუზერი ამ სურათს ვერ ამუშავებს. აირჩიეთ უფრო პატარა JPG ან PNG.',
  linkOpensInShopOnly: 'ეს ბმული იხსნება მხოლოდ მაღაზიის Wi-Fi-ში ჩართულ ტელეფონებზე',
  codeOpensHereOnly:
    'მყიდველების ტელეფონები მაღაზიის ბმულებს ჯერ ვერ ხსნის: სერვერი მხოლოდ ამ კომპიუტერზე პასუხობს. ვინც დააყენა, შეუძლია გაუშვას ბრძანებით npm start -- --open',
  saveSuccess: 'შენახულია',
  syncData: 'სინქრონიზაცია',
  syncFinish: 'სინქრონიზებულია',
  printConfigPrinterDataMissing: 'პრინტერის მონაცემები არ არის, ბეჭდვა ვერ დაყენდება',
  cloudScannerCannotGeneratePrintConfig: 'ღრუბლოვანი სკანერი ბეჭდვისთვის ვერ დაყენდება',
  printConfigUnknownConnectType: 'პრინტერის კავშირის უცნობი ტიპი',
  cloudBoxCodeMissingCannotGeneratePrintConfig:
    'ღრუბლოვან ყუთს ნომერი არ აქვს, ბეჭდვა ვერ დაყენდება',
  cloudBoxPrinterTypeMissingCannotGeneratePrintConfig:
    'ღრუბლოვანი ყუთის პრინტერის მოდელი უცნობია, ბეჭდვა ვერ დაყენდება',
  bluetoothMacMissingCannotGeneratePrintConfig:
    'Bluetooth პრინტერს მისამართი არ აქვს, ბეჭდვა ვერ დაყენდება',
  printSceneBill: 'ჩეკები',
  printSceneBarcode: 'ეტიკეტები',
  printSceneBox: 'შეფუთვის სიები',
  printSceneExpress: 'გზავნილის ზედნადები',
  saveAnother: 'თუ კიდევ ერთის შენახვა გსურთ, ხელახლა დაადასტურეთ.',
  savedBefore: 'წინა ჯერზე გაგზავნილი უკვე შენახულია, გთხოვთ, შეამოწმოთ.',
  savedAndTakenBack:
    'წინა ჯერზე გაგზავნილი შეინახა, მაგრამ შემდეგ გაუქმდა. თუ კვლავ გსურთ შენახვა, ხელახლა დაადასტურეთ.',
  savedAndChanged: 'წინა ჯერზე გაგზავნილი შენახულია, შემდეგ კი ვიღაცამ შეცვალა, გთხოვთ, შეამოწმოთ.',
  savedNotCorrected: 'შენახულია, მაგრამ შემდეგ შეტანილი ცვლილებები არ შენახულა:',
  saveUnclear:
    'სერვერმა არ უპასუხა, შესაძლოა, უკვე შენახულია. დასაზუსტებლად კიდევ ერთხელ სცადეთ: ერთი და იგივე მხოლოდ ერთხელ ინახება.',
};
