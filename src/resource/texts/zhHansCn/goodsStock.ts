export default {
  addPicture: '添加图片',
  addVideoFail: '添加视频失败，请重试',
  goodsPicture: '货品图片',
  goodsVideo: '货品视频',
  hasAddVideo: '已有视频，请先删除再添加',
  picturesNotUploaded: '%{count}张图片没有上传成功，请重新上传或删除后再保存',
  picturesUploading: '图片正在上传，请稍后再保存',
  uploadAgain: '重新上传',
};
