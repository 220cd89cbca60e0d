export default {
  addPicture: 'სურათის დამატება',
  addVideoFail: 'ვიდეო ვერ დაემატა. სცადეთ ხელახლა',
  goodsPicture: 'საქონლის სურათი',
  goodsVideo: 'საქონლის ვიდეო',
  hasAddVideo: 'ვიდეო უკვე არის. ჯერ წაშალეთ',
  picturesNotUploaded: '%{count} სურათი ვერ აიტვირთა. ატვირთეთ ხელახლა ან წაშალეთ, შემდეგ შეინახეთ',
  picturesUploading: 'სურათები იტვირთება. შეინახეთ ცოტა ხანში',
  uploadAgain: 'ხელახლა ატვირთვა',
};
