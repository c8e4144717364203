/** id, first name, last name, job title, language, has a picture. Their mobile numbers are reserved for stories. */
export const team: [string, string, string, string, string, boolean][] = [
  ['admin', 'Ingrid', 'Dahl', 'Managing director', 'eng', true],
  ['agent', 'Mateo', 'Rivera', 'Customer care lead', 'eng', true],
  ['amara', 'Amara', 'Okafor', 'Head of roasting', 'eng', true],
  ['anders', 'Anders', 'Holm', 'Warehouse manager', 'swe', true],
  ['anna-berg', 'Anna', 'Berg', 'Customer care', 'swe', true],
  ['anna-lind', 'Anna', 'Lind', 'Bookkeeper', 'swe', true],
  ['aya', 'آية', 'الخطيب', 'Export sales', 'eng', true],
  ['benedikt', 'Benedikt', 'Hauser', 'Machine technician', 'deu', false],
  ['camille', 'Camille', 'Laurent', 'Café trainer', 'fra', true],
  ['chen', '美玲', '陳', 'Quality control', 'eng', true],
  ['dagny', 'Dagny', 'Þórsdóttir', 'Packaging designer', 'eng', true],
  ['daniel', 'Daniel', 'Persson', 'Driver', 'swe', false],
  ['elif', 'Elif', 'Yıldız', 'Marketing', 'eng', true],
  ['emil', 'Emil', 'Nyström', 'Apprentice roaster', 'swe', true],
  ['fatima', 'Fatima', 'Benali', 'Wholesale accounts', 'fra', true],
  ['greta', 'Greta', 'Söderqvist', 'Office manager', 'swe', true],
  ['hanna', 'Hanna', 'Virtanen', 'Customer care', 'fin', true],
  ['henrik', 'Henrik', 'Aalto', 'IT', 'fin', true],
  ['hiroshi', 'Hiroshi', 'Tanaka', 'Green coffee buyer', 'eng', true],
  ['isak', 'Isak', 'Lund', 'Warehouse', 'swe', false],
  ['jasmin', 'Jasmin', 'Novak', 'Customer care', 'eng', true],
  ['joao', 'João', 'Figueiredo', 'Green coffee buyer', 'por', true],
  ['johanna', 'Johanna', 'Ek', 'Finance', 'swe', true],
  ['karim', 'Karim', 'Haddad', 'Wholesale accounts', 'eng', true],
  ['klara', 'Klara', 'Sandberg', 'Café manager, Harbour Street', 'swe', true],
  ['leon', 'Leon', 'Fischer', 'Machine technician', 'deu', true],
  ['lucia', 'Lucía', 'Martínez de la Fuente y Echeverría', 'Social media', 'spa', true],
  ['magnus', 'Magnus', 'Ström', 'Driver', 'swe', true],
  ['maja', 'Maja', 'Kowalska', 'Web shop', 'eng', true],
  ['noam', 'נועם', 'ברק', 'Customer care', 'eng', true],
  ['nora', 'Nora', 'Eide', 'Customer care', 'nor', true],
  ['oskar', 'Oskar', 'Wik', 'Roaster', 'swe', true],
  ['petra', 'Petra', 'Hellström', 'Human resources', 'swe', true],
  ['priya', 'Priya', 'Raman', 'Data analyst', 'eng', true],
  ['rasmus', 'Rasmus', 'Kjær', 'Café manager, Station', 'eng', false],
  ['sofia', 'Sofia', 'Lindgren', 'Events', 'swe', true],
  ['tariq', 'Tariq', 'Aziz', 'Customer care', 'eng', true],
  ['tuva', 'Tuva', 'Moen', 'Photographer', 'nor', true],
  ['viktor', 'Viktor', 'Åberg', 'Purchasing', 'swe', true],
  ['yusuf', 'Yusuf', 'Demir', 'Roaster', 'eng', true],
  ['zoe', 'Zoé', 'Marchand', 'Customer care', 'fra', false],
];

/** A blocked account, to test the sign-in's message. */
export const blocked = { id: 'blocked', firstName: 'Bo', lastName: 'Ekdahl', title: 'On leave' };

/** An employee of the company behind the new shop fittings, who shares a group with the team. */
export const partner = { id: 'saga', firstName: 'Saga', lastName: 'Lindqvist', title: 'Interior architect' };

/** People who seem to be online, so that the app looks alive. */
export const atWork = [
  'amara',
  'anna-berg',
  'chen',
  'dagny',
  'elif',
  'hanna',
  'henrik',
  'klara',
  'maja',
  'noam',
  'nora',
  'yusuf',
];
/**
 * These ids have to match those in `team`. The list is plain strings, so the compiler won't notice
 * a misspelt one. It shares no id with `atWork`, which keeps each person in one state; somebody
 * who is in neither list, such as 'admin', gets no state from here.
 */
export const atLunch = ['greta', 'priya', 'tariq'];
