export default {
  feedbackBtn: 'Comentarios',
  feedbackThanks: 'Gracias por sus comentarios',
  copyLink: 'Copiar enlace',
  openedElsewhere: 'Abierto en otra aplicación',
  alipayNotInstalled: 'Alipay no está instalado',
  positionNotFound: 'No se puede encontrar su ubicación: escriba la dirección',
  locationPermissionNotEnabled: 'No se permite usar la ubicación',
  sharingMissing: 'Este dispositivo no puede compartir',
};
