export default {
  app: 'Приложения',
};
