export default {
  changedMeanwhile: 'Alguien acaba de cambiarlo. Ahora se muestra como está: revíselo e inténtelo de nuevo',
  partsChangedMeanwhile: 'Alguien acaba de cambiar: %{parts}. Ahora se muestra como está: revíselo e inténtelo de nuevo',
};
