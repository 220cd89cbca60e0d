export default {
  addPicture: 'เพิ่มรูป',
  addVideoFail: 'เพิ่มวิดีโอไม่สำเร็จ โปรดลองอีกครั้ง',
  goodsPicture: 'รูปสินค้า',
  goodsVideo: 'วิดีโอสินค้า',
  hasAddVideo: 'มีวิดีโออยู่แล้ว โปรดลบก่อน',
  picturesNotUploaded: 'อัปโหลดรูปไม่สำเร็จ %{count} รูป โปรดอัปโหลดใหม่หรือลบก่อนบันทึก',
  picturesUploading: 'กำลังอัปโหลดรูป โปรดบันทึกอีกครั้งในอีกสักครู่',
  uploadAgain: 'อัปโหลดใหม่',
};
