export default {
  addPicture: '画像を追加',
  addVideoFail: '動画を追加できませんでした。もう一度お試しください',
  goodsPicture: '商品画像',
  goodsVideo: '商品動画',
  hasAddVideo: '動画はすでにあります。先に削除してください',
  picturesNotUploaded:
    '%{count}枚の画像をアップロードできませんでした。再アップロードするか削除してから保存してください',
  picturesUploading: '画像をアップロード中です。少し待ってから保存してください',
  uploadAgain: '再アップロード',
};
