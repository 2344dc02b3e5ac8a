import type { MapPoint } from './pickers'

export interface Geocode {
  /** Longitude and latitude, joined by a comma. */
  location: string
}

export interface NearbyPlace {
  address: string
  pname: string
  cityname: string
  adname: string
}

/** The map web service. */
export interface MapService {
  geocode(place: { city: string; address: string }): Promise<{ geocodes: Geocode[] }>
  nearby(location: string): Promise<{ poisData: NearbyPlace[] }>
}

export interface Maps {
  /** Shows a place in the phone's map. */
  open(point: MapPoint): void
  /** The device's position. */
  position(): Promise<{ latitude: number; longitude: number }>
  service(key: string): MapService
}
