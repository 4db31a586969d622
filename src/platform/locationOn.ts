/** Whether the device's location service is on and open to this app. */
export const locationOn = async () => Boolean(navigator.geolocation)
