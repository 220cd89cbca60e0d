export default {
  bluetoothStartFailed: 'เปิดบลูทูธไม่สำเร็จ โปรดลองอีกครั้ง',
  bluetoothOffNoSearch: 'บลูทูธปิดอยู่ จึงค้นหาอุปกรณ์ไม่ได้',
  bluetoothDeviceNotFound: 'ไม่พบอุปกรณ์บลูทูธ โปรดตรวจสอบว่าเปิดเครื่องอยู่',
  bluetoothPairingFailed: 'จับคู่บลูทูธไม่สำเร็จ',
  bleConnectFailTip1:
    'เชื่อมต่อบลูทูธไม่สำเร็จ โปรดตรวจสอบว่าเครื่องพิมพ์เปิดอยู่ อยู่ใกล้ ๆ และไม่ได้เชื่อมต่อกับโทรศัพท์อื่น',
  bluetoothDisconnectFailed: 'ยกเลิกการเชื่อมต่อบลูทูธไม่สำเร็จ',
  bluetoothWriteFailed: 'ส่งข้อมูลผ่านบลูทูธไม่สำเร็จ โปรดลองอีกครั้ง!',
  bluetoothNeedsTitle: 'การพิมพ์ผ่านบลูทูธยังต้องใช้',
  bluetoothNeedsTip: 'แตะแต่ละรายการเพื่อตั้งค่า แล้วพิมพ์อีกครั้ง',
  bluetoothNeedsDone: 'พร้อมแล้ว พิมพ์ได้เลย',
  needsLocationPermission: 'อนุญาตตำแหน่งที่แม่นยำ',
  needsLocationService: 'เปิดบริการตำแหน่ง',
  needsNearbyPermission: 'อนุญาตอุปกรณ์ใกล้เคียง',
  needsBluetooth: 'เปิดบลูทูธ',
};
