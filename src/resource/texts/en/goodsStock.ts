export default {
  addPicture: 'Add picture',
  addVideoFail: 'The video couldn’t be added. Please try again',
  goodsPicture: 'Picture of the goods',
  goodsVideo: 'Video of the goods',
  hasAddVideo: 'There is a video already. Delete it first',
  picturesNotUploaded:
    '%{count} pictures weren’t uploaded. Upload them again or delete them, then save',
  picturesUploading: 'Pictures are still being uploaded. Please save in a moment',
  uploadAgain: 'Upload again',
};
