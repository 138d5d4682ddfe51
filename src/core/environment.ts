import { isDevMode } from '@angular/core';

export interface BackEnd {
  baseUrl: string;
  prefix?: string;
  version?: string;
}

/** Addresses of a build whose back ends stand together below one address, as the stand-in ones do. */
const below = (root: string) => ({
  api: { baseUrl: root, prefix: 'api' },
  auth: { baseUrl: `${root}/auth` },
  crm: { baseUrl: `${root}/crm` },
  productCatalog: { baseUrl: `${root}/catalog` },
  /** Each build sets the token that the document generation has issued to it. */
  dgs: { baseUrl: `${root}/dgs`, prefix: 'api', version: 'v1', serviceToken: '' },
  cm: { baseUrl: `${root}/cm`, prefix: 'cmapi' },
  sls: { baseUrl: `${root}/sls`, prefix: 'api', version: 'v1' },
  apploggw: { baseUrl: `${root}/apploggw`, enabled: true },
  deco: { baseUrl: `${root}/deco/apps` },
  /** Shows documents by their public address, below "/op/view.aspx". */
  officeViewer: { baseUrl: root },
});

const root = typeof location === 'undefined' ? 'http://localhost:4300' : location.origin;

export const environment = {
  /** Development builds do not synchronise by themselves. */
  production: !isDevMode(),
  environment: 'qa',
  ...below(root),
  date: { defaultFormat: 'YYYY-MM-DD' },
  datetime: { defaultFormat: 'YYYY-MM-DD HH:mm:ss' },
  synchronisation: { initialDate: '2016-01-01 00:00:00' },
  /**
   * Under the map of stores. A build for China names its own map service, with the access key in the address, and the
   * datum in which that draws its tiles.
   */
  storeMap: {
    tiles: 'https://{s}.tile.openstreetmap.org/{z}/{x}/{y}.png',
    attribution: '© OpenStreetMap contributors',
    datum: 'WGS-84' as 'WGS-84' | 'GCJ-02',
  },
  /** Under the map of a visit. */
  visitMap: {
    tiles: 'https://{s}.tile.openstreetmap.org/{z}/{x}/{y}.png',
    attribution: '© OpenStreetMap contributors',
  },
  /** Shows "latitude,longitude" on a public map. */
  mapPlaces: { baseUrl: 'https://www.openstreetmap.org/search?query=' },
  gpsConfig: { distanceCheck: false },
  richTextEditor: {
    config: {
      height: 350,
      menubar: false,
      plugins:
        'advlist autolink lists link image charmap preview anchor searchreplace visualblocks code fullscreen ' +
        'insertdatetime media table help wordcount',
      toolbar:
        'bold italic underline | bullist numlist | undo redo | blocks strikethrough | ' +
        'alignleft aligncenter alignright alignjustify | removeformat',
    },
  },
};

/** Only tests move the back ends while the app runs. */
export const useBackEndsBelow = (address: string): void => void Object.assign(environment, below(address));
