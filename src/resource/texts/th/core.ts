export default {
  colon: ': ',
  encryptionFailed: 'เข้ารหัสไม่สำเร็จ โปรดติดต่อฝ่ายบริการ',
  pictureUnusable: 'เบราว์เซอร์ใช้รูปนี้ไม่ได้ โปรดเลือกไฟล์ JPG หรือ PNG ที่เล็กกว่า',
  linkOpensInShopOnly: 'ลิงก์นี้เปิดได้เฉพาะมือถือที่ต่อ Wi-Fi ของร้าน',
  codeOpensHereOnly:
    'มือถือของลูกค้ายังเปิดลิงก์ของร้านไม่ได้ เพราะเซิร์ฟเวอร์ตอบเฉพาะในคอมพิวเตอร์เครื่องนี้ ผู้ที่ติดตั้งเริ่มได้ด้วย npm start -- --open',
  saveSuccess: 'บันทึกแล้ว',
  syncData: 'กำลังซิงค์ข้อมูล',
  syncFinish: 'ซิงค์เสร็จแล้ว',
  printConfigPrinterDataMissing: 'ไม่มีข้อมูลเครื่องพิมพ์ จึงตั้งค่าการพิมพ์ไม่ได้',
  cloudScannerCannotGeneratePrintConfig: 'เครื่องสแกนคลาวด์ใช้ตั้งค่าการพิมพ์ไม่ได้',
  printConfigUnknownConnectType: 'ไม่รู้จักวิธีเชื่อมต่อเครื่องพิมพ์นี้',
  cloudBoxCodeMissingCannotGeneratePrintConfig: 'ไม่มีรหัสกล่องคลาวด์ จึงตั้งค่าการพิมพ์ไม่ได้',
  cloudBoxPrinterTypeMissingCannotGeneratePrintConfig:
    'ไม่ทราบรุ่นเครื่องพิมพ์ของกล่องคลาวด์ จึงตั้งค่าการพิมพ์ไม่ได้',
  bluetoothMacMissingCannotGeneratePrintConfig: 'เครื่องพิมพ์บลูทูธไม่มีที่อยู่ จึงตั้งค่าการพิมพ์ไม่ได้',
  printSceneBill: 'ใบเสร็จ',
  printSceneBarcode: 'ป้าย',
  printSceneBox: 'ใบรายการบรรจุ',
  printSceneExpress: 'ใบปะหน้าพัสดุ',
  saveAnother: 'หากต้องการบันทึกอีกรายการ ให้ยืนยันอีกครั้ง',
  savedBefore: 'รายการที่ส่งครั้งก่อนบันทึกแล้ว โปรดตรวจสอบ',
  savedAndTakenBack: 'รายการที่ส่งครั้งก่อนบันทึกแล้ว แต่ถูกยกเลิกในภายหลัง หากยังต้องการบันทึก ให้ยืนยันอีกครั้ง',
  savedAndChanged: 'รายการที่ส่งครั้งก่อนบันทึกแล้ว และมีผู้แก้ไขในภายหลัง โปรดตรวจสอบ',
  savedNotCorrected: 'บันทึกแล้ว แต่สิ่งที่แก้ไขภายหลังยังไม่ได้บันทึก:',
  saveUnclear:
    'เซิร์ฟเวอร์ไม่ตอบกลับ รายการอาจบันทึกแล้ว โปรดลองอีกครั้งเพื่อตรวจสอบ รายการเดียวกันจะบันทึกเพียงครั้งเดียว',
};
