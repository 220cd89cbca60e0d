export default {
  feedbackBtn: 'Comentarios',
  feedbackThanks: 'Gracias por sus comentarios',
  copyLink: 'Copiar enlace',
  openedElsewhere: 'Abierto en otra aplicación',
  alipayNotInstalled: 'Alipay no está instalado',
  locationPermissionNotEnabled: 'No se permite usar la ubicación',
  sharingMissing: 'Este dispositivo no puede compartir',
};
