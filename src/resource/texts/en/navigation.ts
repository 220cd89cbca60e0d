export default {
  screenUnavailable: '“%{name}” isn’t available in this version',
  explanation: 'Explanation',
  returnHomeEvenDataMayNotSave: 'What you haven’t saved may be lost. Go back to the home page?',
  backEvenNotSave: 'What you haven’t saved will be lost. Go back?',
};
