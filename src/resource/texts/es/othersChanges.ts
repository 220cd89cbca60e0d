export default {
  changedMeanwhile:
    'Alguien acaba de cambiarlo. Ahora se muestra como está: revíselo e inténtelo de nuevo',
  partsChangedMeanwhile:
    'Alguien acaba de cambiar: %{parts}. Ahora se muestra como está: revíselo e inténtelo de nuevo',
  bothChanged: 'Otra persona acaba de cambiar lo mismo. ¿Cuál vale?',
  bothValues: '%{name}: %{theirs} (el suyo: %{yours})',
  keepTheirs: 'Dejar el suyo',
  saveYours: 'Guardar el mío',
  othersChangesKept: 'Guardado. También se conserva lo que otra persona acaba de cambiar: %{parts}',
};
