// What the map service answers, under its own root and outside the typed calls: another provider may take its
// place. All coordinates are GCJ-02, the system of Chinese maps.

/** The parts of an address. What a place has not is empty. */
interface AddressParts {
  province: string
  city: string
  city_code: string
  district: string
  street: string
  street_number: string
  place_name: string
}

export interface KnownPlace {
  name: string
  /** "景点", "购物", "交通" … */
  kind: string
  /** In full: "浙江省杭州市西湖区北山街". */
  address: string
  parts: AddressParts
  longitude: number
  latitude: number
}

/** GET "v3/geocode/regeo" with `location`: longitude and latitude, joined by a comma. */
export interface ReverseGeocode {
  regeocode: {
    /** Empty where the service knows no address, as at sea. */
    formatted_address: string
    parts: AddressParts
    /** Known places around, the nearest first. */
    places: KnownPlace[]
  }
}

/**
 * GET "v3/place/text" with `keywords` and `location` answers the nearest matches first;
 * GET "v3/place/polygon" with `polygon`, two opposite corners joined by "|", answers all places between them.
 */
export interface PlaceList {
  places: KnownPlace[]
}
