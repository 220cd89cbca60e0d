export default {
  addPicture: 'Добавить фото',
  addVideoFail: 'Не удалось добавить видео. Попробуйте ещё раз',
  goodsPicture: 'Фото товара',
  goodsVideo: 'Видео товара',
  hasAddVideo: 'Видео уже есть. Сначала удалите его',
  picturesNotUploaded:
    'Не загружено фото: %{count}. Загрузите их снова или удалите перед сохранением',
  picturesUploading: 'Фото ещё загружаются. Сохраните чуть позже',
  uploadAgain: 'Загрузить снова',
};
