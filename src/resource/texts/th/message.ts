export default {
  feedbackBtn: 'ข้อเสนอแนะ',
  feedbackThanks: 'ขอบคุณสำหรับข้อเสนอแนะ',
  copyLink: 'คัดลอกลิงก์',
  openedElsewhere: 'เปิดในแอปอื่นแล้ว',
  alipayNotInstalled: 'ยังไม่ได้ติดตั้ง Alipay',
  positionNotFound: 'ไม่พบตำแหน่งของคุณในขณะนี้ กรุณาพิมพ์ที่อยู่',
  locationPermissionNotEnabled: 'ยังไม่ได้อนุญาตตำแหน่งที่ตั้ง',
  sharingMissing: 'อุปกรณ์นี้ไม่รองรับการแชร์',
};
