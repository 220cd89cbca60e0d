export default {
  app: 'Aplicaciones',
};
