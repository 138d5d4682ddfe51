export interface MapPoint {
  lat: number;
  lon: number;
}

export interface MapMarker extends MapPoint {
  kind: 'place' | 'self';
  text: string;
  /** Shows its text without a tap. */
  open?: boolean;
  /** A tap is told to the page in place of showing the text. */
  isPicked?: boolean;
}

export interface MapTiles {
  /** Address with "{z}/{x}/{y}" in it. */
  tiles: string;
  attribution: string;
}

export interface MapCircle extends MapPoint {
  /** Metres. */
  radius: number;
}

export interface MapView {
  center: MapPoint;
  zoom: number;
  /** All markers are in sight instead, no nearer than `zoom`. */
  showsAll?: boolean;
  markers: MapMarker[];
  circles: MapCircle[];
}

/** Coordinates are stored as texts; an empty one or 0 says that the place is unknown. */
export function mapPoint(latitude: unknown, longitude: unknown): MapPoint | null {
  const [lat, lon] = [Number(latitude), Number(longitude)];
  return lat && lon && Math.abs(lat) <= 90 && Math.abs(lon) <= 180 ? { lat, lon } : null;
}
