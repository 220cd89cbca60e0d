export default {
  addPicture: 'Añadir foto',
  addVideoFail: 'No se pudo añadir el vídeo. Inténtelo de nuevo',
  goodsPicture: 'Foto del artículo',
  goodsVideo: 'Vídeo del artículo',
  hasAddVideo: 'Ya hay un vídeo. Elimínelo primero',
  picturesNotUploaded:
    'No se subieron %{count} fotos. Súbalas de nuevo o elimínelas antes de guardar',
  picturesUploading: 'Las fotos aún se están subiendo. Guarde en un momento',
  uploadAgain: 'Subir de nuevo',
};
