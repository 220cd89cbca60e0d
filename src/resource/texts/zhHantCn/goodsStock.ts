export default {
  addPicture: '添加圖片',
  addVideoFail: '添加影片失敗，請重試',
  goodsPicture: '貨品圖片',
  goodsVideo: '貨品影片',
  hasAddVideo: '已有影片，請先刪除再添加',
  picturesNotUploaded: '%{count}張圖片沒有上傳成功，請重新上傳或刪除後再保存',
  picturesUploading: '圖片正在上傳，請稍後再保存',
  uploadAgain: '重新上傳',
};
